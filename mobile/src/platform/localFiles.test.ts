import { fileSize, writeCacheFile } from './localFiles';

test('files of one name are kept apart, and the oldest make room', async () => {
  let now = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => now++);
  const files = [];
  for (let index = 0; index < 22; index++) files.push(await writeCacheFile('Акт.pdf', 'x'));
  const kept = await Promise.all(files.map(fileSize));
  expect(kept).toEqual([null, null, ...Array(20).fill(1)]);
});

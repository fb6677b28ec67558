import { fakeBackend } from '@test/fakeBackend';
import { listOnecBatches, syncOnecBatch, uploadOnecXmlFile } from './onecApi';

test.each([
  { given: undefined, file: 'upload.xml', source: 'upload.xml' },
  { given: '  ', file: 'upload.xml', source: 'upload.xml' },
  { given: ' Каталог ', file: 'Каталог.xml', source: 'Каталог' },
  { given: 'import0_1.xml', file: 'import0_1.xml', source: 'import0_1.xml' },
])('a catalogue named "$given" is sent as $file', async ({ given, file, source }) => {
  const calls = fakeBackend(() => ({ body: { batchId: 'b' } }));
  expect(await uploadOnecXmlFile('file:///x', given)).toEqual({ batchId: 'b' });
  expect(calls).toMatchObject([
    {
      method: 'POST',
      path: '/integrations/1c/upload',
      body: {
        fields: [
          { name: 'file', value: { uri: 'file:///x', name: file, type: 'application/xml' } },
          { name: 'sourceName', value: source },
        ],
      },
    },
  ]);
});

test('batches are limited and synchronized by their changes unless told otherwise', async () => {
  const calls = fakeBackend(() => ({}));
  await listOnecBatches();
  await syncOnecBatch('b');
  expect(calls).toMatchObject([
    { path: '/integrations/1c/batches?limit=50' },
    { path: '/integrations/1c/sync', body: { batchId: 'b', mode: 'delta' } },
  ]);
});

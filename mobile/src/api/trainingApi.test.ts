import { fakeBackend } from '@test/fakeBackend';
import {
  getMemberTrainingSections,
  getStaffingTrainingSections,
  listTrainingMaterials,
  uploadTrainingMaterialFile,
} from './trainingApi';

test.each<[string, () => Promise<unknown>, object]>([
  [
    'an employee reads published materials',
    () => listTrainingMaterials('s'),
    { path: '/training/sections/s/materials' },
  ],
  [
    'an administrator reads all of them',
    () => listTrainingMaterials('s', true),
    { path: '/training/sections/s/materials/admin' },
  ],
  [
    'an upload is a file unless it is called audio',
    () => uploadTrainingMaterialFile('m', 'file:///a', 'a', null),
    {
      path: '/training/materials/m/upload',
      body: {
        fields: [
          { name: 'file', value: { name: 'a', type: 'application/octet-stream' } },
          { name: 'kind', value: 'file' },
        ],
      },
    },
  ],
])('%s', async (_, send, request) => {
  const calls = fakeBackend(() => ({}));
  await send();
  expect(calls).toMatchObject([request]);
});

test.each([
  { response: ['a', 'b'], sections: ['a', 'b'] },
  { response: {}, sections: [] },
  { response: 'null', sections: [] },
])('the assigned sections of $response', async ({ response, sections }) => {
  fakeBackend(() => ({ body: response }));
  expect(await getMemberTrainingSections('u')).toEqual(sections);
  expect(await getStaffingTrainingSections('u')).toEqual(sections);
});

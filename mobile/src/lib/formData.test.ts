import { toFormData } from './formData';
import { formOfFiles } from './multipart';

test.each([
  ['Счёт №5 100%.pdf', 'Счёт №5 100%.pdf'],
  ['a"\r\nX: 1/b.pdf', 'a%22%0D%0AX: 1_b.pdf'],
])('the file %j is uploaded as %j', async (name, sent) => {
  const form = formOfFiles('file', { uri: 'file:///1', name }).append('kind', 'акт');
  const data = (await toFormData(form)) as FormData & { getParts(): unknown };
  expect(data.getParts()).toMatchObject([
    {
      uri: 'file:///1',
      headers: { 'content-disposition': `form-data; name="file"; filename="${sent}"` },
    },
    { string: 'акт', headers: { 'content-disposition': 'form-data; name="kind"' } },
  ]);
});

import { MultipartForm } from '@/lib/multipart';
import { saveAsJpeg } from '@/platform/imageFiles';
import { fileSize } from '@/platform/localFiles';
import {
  appendPreparedFileToFormData,
  assertAiChatUploadFileName,
  prepareTaskChatUploadAsset,
  prepareUserUploadAsset,
  USER_UPLOAD_MAX_BYTES,
} from './userUpload';

jest.mock('@/platform/imageFiles', () => ({ saveAsJpeg: jest.fn(async () => 'file:///new.jpg') }));
jest.mock('@/platform/localFiles', () => ({ fileSize: jest.fn(async () => 500) }));
const sizeOnDisk = jest.mocked(fileSize);

// Clearing forgets the recorded calls but keeps the implementations given to jest.fn, so the
// default answers hold in each test.
beforeEach(() => jest.clearAllMocks());

const PDF = { uri: 'file:///a.pdf', name: 'a.pdf', mimeType: 'application/pdf' };
const MB = 1024 * 1024;

test('files are refused above the limit of their place', async () => {
  // The limit itself is allowed: 10 485 760 bytes pass and one byte more is refused.
  const exact = { ...PDF, size: USER_UPLOAD_MAX_BYTES };
  expect(await prepareUserUploadAsset(exact)).toEqual(exact);
  await expect(prepareUserUploadAsset({ ...exact, size: exact.size + 1 })).rejects.toThrow(
    'Файл слишком большой (максимум 10 МБ). Выберите файл меньше или сожмите фото.',
  );
  // 12 MB is over the general limit of 10 but under the task chat's 50, which shows that the two
  // are separate.
  expect(await prepareTaskChatUploadAsset({ ...PDF, size: 12 * MB })).toMatchObject(PDF);
  await expect(prepareTaskChatUploadAsset({ ...PDF, size: 51 * MB })).rejects.toThrow(
    'Файл слишком большой (максимум 50 МБ).',
  );
});

test('a size that the picker does not give is read from the file', async () => {
  sizeOnDisk.mockResolvedValueOnce(11 * MB);
  await expect(prepareUserUploadAsset(PDF)).rejects.toThrow('Файл слишком большой');
  sizeOnDisk.mockResolvedValueOnce(null);
  // A size of 0 counts as not given. When the disk has no answer either, the size stays null and
  // the file is let through.
  expect(await prepareUserUploadAsset({ ...PDF, size: 0 })).toMatchObject({ size: null });
});

test.each([
  [{ uri: 'file:///cache/42.png', name: 'Фото.png', mimeType: 'image/png' }, '42.jpg'],
  [{ uri: 'file:///cache/IMG_1.HEIC', name: 'IMG_1.HEIC' }, 'IMG_1.jpg'],
  [{ uri: 'blob:http://localhost/5f-1c', name: 'Фото.v2.png' }, 'Фото.v2.jpg'],
])('a photo is compressed whatever its size: %j', async (photo, name) => {
  // 30 MB is over the limit, yet the photo is accepted, because the check sees the 500 bytes of
  // the new JPEG.
  const prepared = await prepareUserUploadAsset({ ...photo, size: 30 * MB });
  expect(prepared).toEqual({ uri: 'file:///new.jpg', name, mimeType: 'image/jpeg', size: 500 });
  expect(saveAsJpeg).toHaveBeenCalledWith(photo.uri, { width: 2048, quality: 0.85 });
});

test('a rendering is sent as it is', async () => {
  // SVG has an image/ type but is no raster photo, so it keeps its address, name and type.
  const rendering = { uri: 'file:///a.svg', name: 'a.svg', mimeType: 'image/svg+xml', size: 5 };
  expect(await prepareTaskChatUploadAsset(rendering)).toEqual(rendering);
});

test('the AI chat takes no old Word files', () => {
  // The ending is compared in lower case, and .docx does not end with .doc.
  expect(() => assertAiChatUploadFileName('Договор.DOC')).toThrow('Формат .doc');
  expect(() => assertAiChatUploadFileName('Договор.docx')).not.toThrow();
});

test("a file without a name or type travels under the form's own", () => {
  const form = new MultipartForm();
  const bare = { uri: 'file:///1', name: null, mimeType: null, size: null };
  appendPreparedFileToFormData(form, 'file', bare, 'shipment.pdf', 'application/pdf');
  // Without defaults from the caller, undefined reaches filePart, and the generic name and type
  // appear.
  appendPreparedFileToFormData(form, 'file', bare);
  expect(form.fields.map(({ value }) => value)).toEqual([
    { uri: 'file:///1', name: 'shipment.pdf', type: 'application/pdf' },
    { uri: 'file:///1', name: 'file', type: 'application/octet-stream' },
  ]);
});

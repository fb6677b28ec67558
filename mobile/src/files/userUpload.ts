/*
 * Turns a picked file into one that can be sent: photos are re-encoded as JPEG, other files keep
 * their address, and a size that is not given is looked up. Two exported functions share `prepare`
 * and then apply their own limit to its result, so a photo is measured after compression. The
 * result then goes to `appendPreparedFileToFormData`, which fills in a missing name or type. The
 * ban on .doc is a separate check that preparing a file does not run, so a caller that needs it
 * has to call it.
 */
import { filePart, type MultipartForm } from '@/lib/multipart';
import type { PickedAsset } from '@/platform/filePickers';
import { saveAsJpeg } from '@/platform/imageFiles';
import { fileSize } from '@/platform/localFiles';

/**
 * Empty names and types are stored as null. The size is in bytes, and null means that it could not
 * be found out.
 */
export type UserUploadAsset = {
  uri: string;
  name: string | null;
  mimeType: string | null;
  size: number | null;
};

const MB = 1024 * 1024;

export const USER_UPLOAD_MAX_MB = 10;
export const USER_UPLOAD_MAX_BYTES = USER_UPLOAD_MAX_MB * MB;
export const TASK_CHAT_UPLOAD_MAX_MB = 50;
export const TASK_CHAT_UPLOAD_MAX_BYTES = TASK_CHAT_UPLOAD_MAX_MB * MB;

/**
 * The 10 is written out here, so a change of USER_UPLOAD_MAX_MB has to be repeated in this text.
 */
export const USER_UPLOAD_HINT_SHORT =
  'PDF и изображения до 10 МБ. Фото сжимаются автоматически перед отправкой.';

/**
 * The type of old Word files is absent, in line with the check of names below.
 */
export const AI_CHAT_FILE_PICKER_TYPES = [
  'application/pdf',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-excel',
  'text/plain',
  'text/csv',
  'image/jpeg',
  'image/png',
] as const;

export const AI_CHAT_FILE_HINT =
  'PDF, Word (.docx), Excel, текст и изображения. Старый Word (.doc) не поддерживается — сохраните как .docx.';

export const userUploadTooLargeMessage = () =>
  `Файл слишком большой (максимум ${USER_UPLOAD_MAX_MB} МБ). Выберите файл меньше или сожмите фото.`;

export function rejectIfUserUploadTooLarge(size: number) {
  if (size > USER_UPLOAD_MAX_BYTES) throw new Error(userUploadTooLargeMessage());
}

export const isLegacyWordDocFileName = (name: string | null | undefined) =>
  name?.toLowerCase().endsWith('.doc') ?? false;

export function assertAiChatUploadFileName(name: string | null | undefined) {
  if (isLegacyWordDocFileName(name)) {
    throw new Error(
      'Формат .doc (старый Word) не поддерживается. Сохраните файл как .docx или PDF и загрузите снова.',
    );
  }
}

function isRasterPhoto({ uri, name, mimeType }: PickedAsset): boolean {
  const type = mimeType?.toLowerCase() ?? '';
  // 'image/png' settles it at once. 'image/svg+xml' goes on to the test of the extension, as does
  // a missing or general type, so 'IMG_1.HEIC' without a type still counts as a photo.
  if (type.startsWith('image/') && !type.includes('svg')) return true;
  return /\.(jpe?g|png|webp|heic|heif)$/i.test(name || uri);
}

/** After the file's URL; a browser's URLs hold no name, so there the picked one stays. */
function jpegName({ uri, name }: PickedAsset): string {
  const source = /^(blob|data):/.test(uri) ? name || 'photo' : (uri.split('/').at(-1) ?? '');
  return `${source.replace(/\.[^.]*$/, '')}.jpg`;
}

type PhotoProfile = { maxDimension?: number; jpegQuality?: number };

async function prepare(
  asset: PickedAsset,
  { maxDimension = 2048, jpegQuality = 0.85 }: PhotoProfile,
): Promise<UserUploadAsset> {
  const { uri, name, mimeType, size } = asset;
  if (isRasterPhoto(asset)) {
    // The size that the picker gave belongs to the original, so the new file is measured below.
    const photo = await saveAsJpeg(uri, { width: maxDimension, quality: jpegQuality });
    return {
      uri: photo,
      name: jpegName(asset),
      mimeType: 'image/jpeg',
      size: (await fileSize(photo)) || null,
    };
  }
  return {
    uri,
    name: name || null,
    mimeType: mimeType || null,
    size: size && size > 0 ? size : (await fileSize(uri)) || null,
  };
}

/** Makes a photo small enough to send and refuses what is still too large. */
export async function prepareUserUploadAsset(
  asset: PickedAsset,
  profile: PhotoProfile = {},
): Promise<UserUploadAsset> {
  // Preparing comes before the check; the other way round, a large photo would be refused before
  // it could be compressed.
  const prepared = await prepare(asset, profile);
  // An unknown size counts as 0 and passes.
  rejectIfUserUploadTooLarge(prepared.size ?? 0);
  return prepared;
}

export async function prepareTaskChatUploadAsset(asset: PickedAsset): Promise<UserUploadAsset> {
  // Photos for the task chat are made smaller than by default, although its limit for files is
  // higher.
  const prepared = await prepare(asset, { maxDimension: 1600, jpegQuality: 0.75 });
  if ((prepared.size ?? 0) > TASK_CHAT_UPLOAD_MAX_BYTES) {
    throw new Error(`Файл слишком большой (максимум ${TASK_CHAT_UPLOAD_MAX_MB} МБ).`);
  }
  return prepared;
}

export const appendPreparedFileToFormData = (
  form: MultipartForm,
  field: string,
  { uri, name, mimeType }: UserUploadAsset,
  defaultName?: string,
  defaultType?: string,
): MultipartForm => form.append(field, filePart(uri, name || defaultName, mimeType || defaultType));

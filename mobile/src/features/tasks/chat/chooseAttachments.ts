import { systemAlert } from '@/components/modals/systemAlert';
import { prepareTaskChatUploadAsset } from '@/files/userUpload';
import type { PickedFile } from '@/lib/multipart';
import {
  type PickedAsset,
  pickDocuments,
  pickPhotos,
  requestPhotoAccess,
} from '@/platform/filePickers';
import { MAX_FILES } from './useTaskChatState';

async function choosePhotos(): Promise<PickedAsset[]> {
  if (!(await requestPhotoAccess())) {
    throw new Error('Нужен доступ к галерее для отправки фото');
  }
  const photos = await pickPhotos({ quality: 0.75, limit: MAX_FILES });
  return photos.map((photo) => ({
    ...photo,
    name: photo.name ?? `photo_${Date.now()}.jpg`,
    mimeType: photo.mimeType ?? 'image/jpeg',
  }));
}

/** One after the other: several photos at once may not fit into a phone's memory. */
async function prepareAll(chosen: PickedAsset[]): Promise<PickedFile[]> {
  const files: PickedFile[] = [];
  for (const asset of chosen.slice(0, MAX_FILES)) {
    const { uri, name, mimeType } = await prepareTaskChatUploadAsset(asset);
    files.push({ uri, name: name || 'file', type: mimeType });
  }
  return files;
}

/** Asks where from, and hands over files that are ready to be sent; an empty choice is none. */
export function chooseAttachments(take: (files: Promise<PickedFile[]>) => void) {
  const from = (choose: () => Promise<PickedAsset[]>) => () => take(choose().then(prepareAll));
  systemAlert('Вложение в чат', `Можно выбрать несколько файлов (до ${MAX_FILES})`, [
    { text: 'Галерея (фото)', onPress: from(choosePhotos) },
    { text: 'Файлы (PDF и др.)', onPress: from(() => pickDocuments({ multiple: true })) },
    { text: 'Отмена', style: 'cancel' },
  ]);
}

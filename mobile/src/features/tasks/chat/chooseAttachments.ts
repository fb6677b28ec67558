import {
  type PickedAsset,
  pickDocuments,
  pickPhotos,
  requestPhotoAccess,
} from '@/platform/filePickers';
import { systemAlert } from '@/toast/systemAlert';

const MAX_FILES = 10;

type AttachmentSource = 'photos' | 'documents';

export const chooseAttachmentSource = (onChosen: (source: AttachmentSource) => void) =>
  systemAlert('Вложение в чат', `Можно выбрать несколько файлов (до ${MAX_FILES})`, [
    { text: 'Галерея (фото)', onPress: () => onChosen('photos') },
    { text: 'Файлы (PDF и др.)', onPress: () => onChosen('documents') },
    { text: 'Отмена', style: 'cancel' },
  ]);

async function pickChatPhotos(): Promise<PickedAsset[]> {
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

export async function pickAttachments(source: AttachmentSource): Promise<PickedAsset[]> {
  const picked = await (source === 'photos' ? pickChatPhotos() : pickDocuments({ multiple: true }));
  return picked.slice(0, MAX_FILES);
}

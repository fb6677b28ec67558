import type { TaskAttachment } from '@/api/tasksApi';

const IMAGE_NAME = /\.(jpe?g|png|webp|gif|bmp|heic|heif)$/i;

export const isVoiceAttachment = (attachment: TaskAttachment | null | undefined): boolean =>
  attachment?.kind === 'voice' ||
  (attachment?.fileMime?.toLowerCase().startsWith('audio/') ?? false);

export function isInlineImageAttachment({ url, kind, fileMime, fileName }: TaskAttachment) {
  if (!url) return false;
  const type = fileMime?.trim().toLowerCase() ?? '';
  return (
    kind === 'image' ||
    (type.startsWith('image/') && type !== 'image/svg+xml') ||
    IMAGE_NAME.test(fileName ?? '')
  );
}

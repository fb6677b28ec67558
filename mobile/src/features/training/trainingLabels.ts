import { labelOf } from '@/format/labelOf';

export const TRAINING_MATERIAL_TYPES = ['text', 'file', 'audio', 'video', 'ai_guide'] as const;

const TYPE_LABELS = {
  text: 'Текст',
  file: 'Файл',
  audio: 'Аудио',
  video: 'Видео',
  ai_guide: 'AI-методичка',
};

export const trainingMaterialTypeRu = (type: string | null | undefined) =>
  typeof type === 'string' ? labelOf(TYPE_LABELS, type.trim(), type) : '—';

export const trainingPublishStatusRu = (isPublished: unknown) =>
  isPublished === true ? 'опубликован' : 'черновик';

export const typeAndReadMark = (material: { type?: string; acknowledged?: boolean | null }) =>
  `${trainingMaterialTypeRu(material.type)}${material.acknowledged ? ' · Ознакомлен' : ''}`;

export const needsFile = (type: string) => type === 'file' || type === 'audio';

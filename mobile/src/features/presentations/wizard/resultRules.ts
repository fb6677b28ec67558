import type { PresentationFile, PresentationQa, PresentationSlide } from '@/api/presentationsApi';

export const isImageFile = ({ isImage, previewUrl, originalFilename }: PresentationFile) =>
  Boolean(isImage || previewUrl) || /\.(jpe?g|png|webp|gif)$/i.test(originalFilename);

/** The layout and body of a slide with this image, or without one. */
export function withImage({ layout, body }: PresentationSlide, imageFileId: string | null) {
  const hasImageLayout = layout === 'text_image' || layout === 'image_text';
  const { imageFileId: _, ...rest } = body ?? {};
  if (!imageFileId) return { layout: hasImageLayout ? 'text' : layout, body: rest };
  return { layout: hasImageLayout ? layout : 'text_image', body: { ...rest, imageFileId } };
}

/** What a slide shows. Layouts differ, so a member of another type counts as absent. */
export function slideContent({ body }: PresentationSlide) {
  const { text, subtitle, bullets, kpis, imageFileId } = body ?? {};
  return {
    text: [text, subtitle].find((one) => typeof one === 'string') ?? '',
    bullets: Array.isArray(bullets) ? bullets.map((item) => `• ${item}`) : [],
    kpis: Array.isArray(kpis) ? kpis.filter(Boolean) : [],
    imageFileId: imageFileId ?? '',
  };
}

export function qaMessage({ ok, issues, autofixCount, status }: PresentationQa) {
  const all = issues ?? [];
  if (ok) return `QA OK (${all.length} замечаний, autofix ${autofixCount ?? 0})`;
  const critical = all.filter(({ severity }) => severity === 'critical');
  return `QA: ${critical.map(({ message }) => message).join('; ') || (status ?? '')}`;
}

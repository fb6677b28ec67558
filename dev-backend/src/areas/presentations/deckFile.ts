import { createRequire } from 'node:module';
import type { PresentationExportFormat } from '@/api/presentationsApi';
import { badRequest } from '../../core/errors';
import { exportFile } from '../../core/exports';
import { bytesOf, type FileContent, files } from '../../core/files';
import { THEMES } from './catalog';
import type { Presentation, Slide } from './records';

const PPTX = 'application/vnd.openxmlformats-officedocument.presentationml.presentation';

const textOf = ({ body }: Slide) =>
  [
    body.text ?? body.subtitle ?? '',
    ...(body.bullets ?? []).map((item) => `• ${item}`),
    ...(body.kpis ?? []).map(({ label, value }) => `${label}: ${value}`),
  ].join('\n');

async function pptxOf(company: { id: string }, { slides, designThemeId }: Presentation) {
  const theme = THEMES.find(({ key }) => key === designThemeId);
  if (!theme) throw badRequest('Сначала сохраните тему оформления.');
  // Loaded on first use, and as CommonJS: Node 20 can't import the package's ES build.
  const Deck: typeof import('pptxgenjs').default = createRequire(import.meta.url)('pptxgenjs');
  const deck = new Deck();
  for (const slide of slides) {
    const page = deck.addSlide();
    const image = files.of(company).get(slide.body.imageFileId);
    page.background = { color: theme.background };
    const heading = { fontSize: 28, bold: true, color: theme.primary };
    page.addText(slide.title, { x: 0.5, y: 0.4, w: 9, h: 1, ...heading });
    const body = { fontSize: 18, valign: 'top', color: theme.text } as const;
    page.addText(textOf(slide), { x: 0.5, y: 1.5, w: image ? 5 : 9, h: 3.5, ...body });
    if (image) {
      const data = `${image.type};base64,${Buffer.from(bytesOf(image)).toString('base64')}`;
      page.addImage({ data, x: 5.8, y: 1.5, w: 3.7, h: 2.8 });
    }
  }
  return (await deck.write({ outputType: 'nodebuffer' })) as Uint8Array;
}

export async function deckFile(
  company: { id: string },
  presentation: Presentation,
  format: PresentationExportFormat,
): Promise<FileContent> {
  const { title, slides } = presentation;
  if (format === 'pptx') {
    return { name: `${title}.pptx`, type: PPTX, bytes: await pptxOf(company, presentation) };
  }
  const blocks = slides.flatMap((slide) => [{ heading: slide.title }, { text: textOf(slide) }]);
  return exportFile(format, title, { title, blocks });
}

import {
  assignPresentationImages,
  downloadPresentationExport,
  duplicatePresentation,
  exportPresentation,
  listPresentationExports,
  listPresentationSlides,
  type PresentationExportFormat,
  type PresentationSlide,
  type PresentationSlideCommand,
  presentationSlideAi,
  restorePresentationSlidePrev,
  runPresentationQa,
  updatePresentationSlide,
} from '@/api/presentationsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { refresh } from '@/lib/queryClient';
import { resolveBackendUrl } from '@/lib/resolveBackendUrl';
import { useIsMounted } from '@/lib/useIsMounted';
import { openExternalLink } from '@/platform/externalLink';
import { presentationKeys } from '../presentationKeys';
import { qaMessage, withImage } from './resultRules';
import type { WizardBase } from './useWizardBase';

type SlideChange = { slide: PresentationSlide } & (
  | { command: PresentationSlideCommand | 'restore' }
  | { command: 'image'; imageFileId: string | null }
);

function sendSlideChange(id: string, change: SlideChange) {
  const { slide } = change;
  if (change.command === 'image') {
    return updatePresentationSlide(id, slide.id, withImage(slide, change.imageFileId));
  }
  if (change.command === 'restore') return restorePresentationSlidePrev(id, slide.id);
  return presentationSlideAi(id, slide.id, change.command);
}

/** Only a web URL or a path of the backend: another scheme could start an arbitrary app. */
export async function openDownload(url: string | null | undefined) {
  const isWebUrl = url && !/^(?!https?:\/\/)\s*[a-z][a-z\d+.-]*:/i.test(url);
  const isOpened = isWebUrl && (await openExternalLink(resolveBackendUrl(url)));
  if (!isOpened) throw new Error('Не удалось открыть файл');
}

export function useResult(base: WizardBase, onDuplicated: (id: string) => void) {
  const { id, step, record, say, sayFailure, clearFailure, inMessageLine } = base;
  const isOpen = useIsMounted();
  const status = record?.status;
  const statusReady = status === 'ready';
  const hasSlides = statusReady || status === 'generating' || status === 'failed';
  const slidesKey = presentationKeys.slides(id);
  const exportsKey = presentationKeys.exports(id);
  const { items: slides, query: slidesQ } = useList(
    { queryKey: slidesKey, queryFn: () => listPresentationSlides(id) },
    step === 6 && hasSlides,
  );
  const { items: exports, query: exportsQ } = useList(
    { queryKey: exportsKey, queryFn: () => listPresentationExports(id) },
    step === 6 && statusReady,
  );

  const assignM = useAction(async () => {
    await assignPresentationImages(id);
    say('Изображения назначены на слайды');
    await refresh(slidesKey);
  }, inMessageLine);

  const slideM = useAction(
    async (change: SlideChange) => {
      await sendSlideChange(id, change);
      clearFailure();
      await refresh(slidesKey);
    },
    { ...inMessageLine, rowId: ({ slide }) => slide.id },
  );

  const qaM = useAction(async () => {
    const report = await runPresentationQa(id);
    (report.ok ? say : sayFailure)(qaMessage(report));
    // The check fixes slides by itself, and choosing an image sends the loaded body back.
    if (report.autofixCount) await refresh(slidesKey);
  }, inMessageLine);

  const exportM = useAction(async (format: PresentationExportFormat) => {
    const { export: made, downloadUrl } = await exportPresentation(id, format);
    say(`Экспорт ${made.format} v${made.versionNumber}`);
    void refresh(exportsKey);
    if (downloadUrl) await openDownload(downloadUrl);
  }, inMessageLine);

  const downloadM = useAction(
    async (exportId: string) => {
      const { downloadUrl } = await downloadPresentationExport(id, exportId);
      await openDownload(downloadUrl);
      clearFailure();
    },
    { ...inMessageLine, rowId: (exportId) => exportId },
  );

  const duplicateM = useAction(async () => {
    const copy = await duplicatePresentation(id);
    say('Дубликат создан');
    await invalidate('presentation');
    // The user may have closed this wizard and opened another presentation meanwhile.
    if (isOpen()) onDuplicated(copy.id);
  }, inMessageLine);

  return {
    statusReady,
    hasSlides,
    slides,
    slidesQ,
    exports,
    exportsQ,
    assignM,
    slideM,
    qaM,
    exportM,
    downloadM,
    duplicateM,
  };
}

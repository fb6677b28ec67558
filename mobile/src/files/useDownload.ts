import { type Action, type ActionOptions, useAction } from '@/data/useAction';
import { useIsMounted } from '@/lib/useIsMounted';
import { watchScreen } from '@/navigation/watchScreen';
import { notifyInfo } from '@/toast';
import { filePreview, useCurrentPreview } from './filePreview';
import { saveAndShareArrayBuffer, tellNotOpened } from './fileShare';

/** The result of `apiGetBlobWithMeta` fits as it is. */
export type DownloadedFile = {
  arrayBuffer: ArrayBuffer;
  filename: string | null;
  contentType?: string | null;
  /** Of the preview or the share sheet. */
  title?: string;
};

type DownloadOptions<Input> = ActionOptions<Input> & {
  open: 'preview' | 'share';
  /** For a response that names no file. */
  fallbackName?: string;
};

/**
 * Downloads a file, then previews or shares it. In a list, a `record` such as
 * `(id) => ['download', 'document', id]` keeps each row busy for itself.
 */
export function useDownload<Input = void>(
  download: (input: Input) => Promise<DownloadedFile>,
  { open, fallbackName = 'file', ...options }: DownloadOptions<Input>,
): Action<Input, void> {
  const isMounted = useIsMounted();
  return useAction(
    async (input: Input) => {
      const hasLeft = watchScreen();
      const { arrayBuffer, filename, contentType, title } = await download(input);
      // Over another page or card it would pass for a file of what is open there.
      if (hasLeft() || !isMounted()) return tellNotOpened();
      const fileName = filename?.trim() || fallbackName;
      if (open === 'share') return saveAndShareArrayBuffer(arrayBuffer, fileName, title);
      if (useCurrentPreview.getState().preview) {
        // It would take the place of a file that the user may be about to share.
        return notifyInfo(
          `Загружен ещё один файл: «${title ?? fileName}». Закройте этот и откройте его снова.`,
        );
      }
      await filePreview.openFromArrayBuffer(arrayBuffer, {
        fileName,
        title,
        mimeType: contentType,
      });
    },
    { errorText: 'Не удалось загрузить файл', ...options },
  );
}

import {
  MAX_OUTBOUND_ATTACHMENTS_BYTES,
  type StagedEmailAttachment,
  stageOutboundEmailAttachment,
} from '@/api/companyMailApi';
import { useFormValue } from '@/data/useRecordForm';
import { mayHaveHappened } from '@/data/writes';
import { sendInTurn } from '@/files/sendInTurn';
import { type UploadFiles, useUpload } from '@/files/useUpload';
import { AS_ALERT } from '@/lib/errorTexts';
import { pickDocuments } from '@/platform/filePickers';
import { systemAlert } from '@/toast/systemAlert';
import type { ComposeDraft } from './useComposeDraft';

export type StagedAttachments = ReturnType<typeof useStagedAttachments>;

const bytesOf = (items: readonly StagedEmailAttachment[]) =>
  items.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);

/** Files are uploaded as they are picked; the e-mail then names their storage keys. */
export function useStagedAttachments(draftId: string, form: ComposeDraft['form']) {
  const items = useFormValue(form, 'attachments');
  const totalBytes = bytesOf(items);

  const stage = async (files: UploadFiles) => {
    let isFull = false;
    await sendInTurn(files, async ({ uri, name, type, size }) => {
      // By now the user may have removed one to make room.
      const total = bytesOf(form.getValues().attachments);
      if (!isFull && total + (size ?? 0) > MAX_OUTBOUND_ATTACHMENTS_BYTES) {
        isFull = true;
        systemAlert('Лимит', 'Суммарный размер вложений не может превышать 15 МБ');
      }
      if (isFull) return;
      const staged = await stageOutboundEmailAttachment({ uri, name, mimeType: type }).catch(
        (failure: unknown) => {
          // "It may have been done" would be wrong: without its key the e-mail leaves without the file.
          if (!mayHaveHappened(failure)) throw failure;
          throw new Error(
            `Нет ответа от сервера, файл «${name}» не прикреплён. Добавьте его снова.`,
          );
        },
      );
      form.set({ attachments: [...form.getValues().attachments, staged] });
    });
  };

  const addM = useUpload(stage, {
    pick: () => pickDocuments({ multiple: true }),
    ...AS_ALERT,
    // By name, because it goes on while another screen covers the composer.
    record: ['email', draftId, 'files'],
  });

  return {
    items,
    totalBytes,
    isOverLimit: totalBytes > MAX_OUTBOUND_ATTACHMENTS_BYTES,
    addM,
    remove: (storageKey: string) =>
      form.set({ attachments: items.filter((item) => item.storageKey !== storageKey) }),
  };
}

import { createStore, useStore } from 'zustand';
import {
  MAX_OUTBOUND_ATTACHMENTS_BYTES,
  type StagedEmailAttachment,
  stageOutboundEmailAttachment,
} from '@/api/companyMailApi';
import { systemAlert } from '@/components/modals/systemAlert';
import { type UploadFiles, useUpload } from '@/files/useUpload';
import { AS_ALERT } from '@/lib/errorTexts';
import { useKeptState } from '@/navigation/useKeptState';
import { pickDocuments } from '@/platform/filePickers';

export type StagedAttachments = ReturnType<typeof useStagedAttachments>;

/** Files are uploaded as they are picked; the e-mail then names their storage keys. */
export function useStagedAttachments(draftId: string) {
  const [store] = useKeptState(`${draftId}/files`, () =>
    createStore<readonly StagedEmailAttachment[]>(() => []),
  );
  const items = useStore(store);
  const totalBytes = items.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);

  const stage = async (files: UploadFiles) => {
    let total = totalBytes;
    for (const { uri, name, type, size } of files) {
      if (total + (size ?? 0) > MAX_OUTBOUND_ATTACHMENTS_BYTES) {
        systemAlert('Лимит', 'Суммарный размер вложений не может превышать 15 МБ');
        return;
      }
      const staged = await stageOutboundEmailAttachment({ uri, name, mimeType: type });
      total += staged.sizeBytes;
      store.setState((before) => [...before, staged], true);
    }
  };

  const addM = useUpload(stage, {
    pick: () => pickDocuments({ multiple: true }),
    ...AS_ALERT,
  });

  return {
    items,
    totalBytes,
    isOverLimit: totalBytes > MAX_OUTBOUND_ATTACHMENTS_BYTES,
    addM,
    remove: (storageKey: string) =>
      store.setState((before) => before.filter((item) => item.storageKey !== storageKey), true),
  };
}

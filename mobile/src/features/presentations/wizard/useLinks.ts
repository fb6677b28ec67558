import { type Presentation, updatePresentation } from '@/api/presentationsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { cacheChange } from '@/lib/queryClient';
import { presentationKeys } from '../presentationKeys';
import type { WizardBase } from './useWizardBase';

const toFields = (record: Partial<Presentation>) => ({
  crmContactId: record.crmContactId ?? '',
  counterpartyId: record.counterpartyId ?? '',
  projectId: record.projectId ?? '',
  taskId: record.taskId ?? '',
});

export type LinkFields = ReturnType<typeof toFields>;

export function useLinks({ id, detailQ, say, inMessageLine }: WizardBase) {
  const form = useRecordForm({ query: detailQ, toFields, empty: toFields({}) });
  const saveM = useAction(async () => {
    await form.submit(async (links) => {
      const change = {
        crmContactId: links.crmContactId || null,
        counterpartyId: links.counterpartyId || null,
        projectId: links.projectId || null,
        taskId: links.taskId || null,
      };
      await updatePresentation(id, change);
      cacheChange<Presentation>(presentationKeys.detail(id), change);
    });
    say('Связи сохранены');
    // The cards of the linked records list their presentations.
    await invalidate('presentation', presentationKeys.detail(id));
  }, inMessageLine);
  return { form, saveM };
}

import {
  type DataDeletionDecision,
  listDataDeletionRequests,
  processDataDeletionRequest,
  requestDataDeletion,
  runRetentionCleanup,
} from '@/api/dataDeletionApi';
import { alertDone, systemAlert } from '@/components/modals/systemAlert';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useRecordForm } from '@/data/useRecordForm';
import { AS_ALERT } from '@/lib/errorTexts';
import { refresh } from '@/lib/queryClient';
import { companyKeys } from '../companyKeys';

export type PersonalDataState = ReturnType<typeof usePersonalData>;

type Decision = { id: string; status: DataDeletionDecision['status'] };

const RETENTION = { deletionRequestsOlderThanDays: 180, refreshTokensOlderThanDays: 60 };

export function usePersonalData() {
  const { items: requests, query: requestsQ } = useList({
    queryKey: companyKeys.deletionRequests,
    queryFn: () => listDataDeletionRequests(),
  });
  const form = useRecordForm({ empty: { comment: '' } });

  const cleanupM = useAction(async () => {
    await runRetentionCleanup(RETENTION);
    await refresh(companyKeys.deletionRequests);
    alertDone('Очистка выполнена.');
  }, AS_ALERT);

  const decideM = useAction(
    async ({ id, status }: Decision) => {
      await processDataDeletionRequest(id, { status, reason: form.getValues().comment || null });
      if (status === 'executed') void invalidate('employee');
      await refresh(companyKeys.deletionRequests);
    },
    { ...AS_ALERT, rowId: ({ id }) => id },
  );

  const requestOwnM = useAction(async () => {
    await requestDataDeletion();
    void refresh(companyKeys.deletionRequests);
    systemAlert('Запрос отправлен');
  }, AS_ALERT);

  return { requests, requestsQ, form, cleanupM, decideM, requestOwnM };
}

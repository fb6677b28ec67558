import type { QueryKey } from '@tanstack/react-query';
import {
  createMoyskladConnection,
  deleteMoyskladConnection,
  enqueueMoyskladSync,
  listMoyskladConnections,
  type MoyskladConnection,
  patchMoyskladConnection,
  syncMoyskladNow,
  verifyMoyskladConnection,
} from '@/api/integrations';
import { invalidate } from '@/data/invalidate';
import { refetchAfterSync } from '@/data/refetchAfterSync';
import { useAction } from '@/data/useAction';
import { useLegalEntityChoice } from '@/data/useLegalEntityChoice';
import { useList } from '@/data/useList';
import { useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { errMsg } from '../integrationLabels';
import { integrationQueryKeys as keys } from '../integrationQueryKeys';

export type MoyskladState = ReturnType<typeof useMoyskladConnections>;

const SYNCED = ['operation', 'counterparty', 'product'] as const;

function useCardAction(
  send: (connection: MoyskladConnection) => Promise<unknown>,
  successText: string | null,
  ...changed: QueryKey[]
) {
  return useAction(
    async (connection: MoyskladConnection) => {
      await send(connection);
      if (successText) notifyInfo(successText);
      await refresh(...changed);
    },
    { errorText: errMsg, rowId: ({ id }) => id },
  );
}

export function useMoyskladConnections(isShown: boolean) {
  const legalEntity = useLegalEntityChoice(isShown);
  const { filterId, chosenId } = legalEntity;
  const { items: connections, query: connectionsQ } = useList(
    {
      queryKey: keys.moyskladConnections(filterId),
      queryFn: () => listMoyskladConnections(filterId || undefined),
    },
    isShown,
  );

  const form = useRecordForm({ empty: { organizationId: '', token: '' } });
  const createM = useAction(
    async () => {
      await form.submit(
        ({ organizationId, token }) =>
          createMoyskladConnection({
            legalEntityId: chosenId,
            token: token.trim(),
            moyskladOrganizationId: organizationId.trim() || undefined,
            metadataJson: { defaults: {} },
          }),
        { clear: ['token'] },
      );
      notifyInfo(
        'Подключение МойСклад создано. Укажите в metadata счёт/статьи (через API) или проведите синхронизацию.',
      );
      await refresh(keys.allMoyskladConnections);
    },
    { errorText: errMsg },
  );

  const verifyM = useCardAction(
    ({ id }) => verifyMoyskladConnection(id),
    'Токен принят API МойСклад.',
  );
  const enqueueM = useCardAction(
    async ({ id }) => {
      await enqueueMoyskladSync(id);
      void refetchAfterSync('moysklad', SYNCED, keys.all);
    },
    'Задача синхронизации поставлена в очередь.',
    keys.all,
  );
  const syncNowM = useCardAction(
    async ({ id }) => {
      await syncMoyskladNow(id);
      for (const entity of SYNCED) void invalidate(entity);
    },
    'Синхронизация выполнена.',
    keys.all,
  );
  const switchM = useCardAction(
    ({ id, status }) =>
      patchMoyskladConnection(id, { status: status === 'active' ? 'disabled' : 'active' }),
    null,
    keys.allMoyskladConnections,
  );
  const deleteM = useCardAction(
    ({ id }) => deleteMoyskladConnection(id),
    'Подключение удалено.',
    keys.allMoyskladConnections,
  );

  return {
    legalEntity,
    connections,
    connectionsQ,
    form,
    createM,
    verifyM,
    enqueueM,
    syncNowM,
    switchM,
    deleteM,
  };
}

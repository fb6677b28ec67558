import { useQuery } from '@tanstack/react-query';
import {
  applySberBankToMoney,
  type BankConnection,
  createBankConnection,
  enqueueBankSberSync,
  getQueueHealth,
  getSberOAuthAuthorizeUrl,
  listBankConnections,
  patchBankConnection,
} from '@/api/integrations';
import { typedIn } from '@/data/leaveForm';
import { refetchAfterSync } from '@/data/refetchAfterSync';
import { useAction } from '@/data/useAction';
import { useLegalEntityChoice } from '@/data/useLegalEntityChoice';
import { useList } from '@/data/useList';
import { useOverwriteGuard } from '@/data/useOverwriteGuard';
import { useRecordForm } from '@/data/useRecordForm';
import { afterWritesOf } from '@/data/writes';
import { asItems } from '@/lib/asItems';
import { usePollInterval } from '@/navigation/usePollInterval';
import { watchScreen } from '@/navigation/watchScreen';
import { openExternalLink } from '@/platform/externalLink';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { errMsg } from '../integrationLabels';
import { integrationQueryKeys as keys } from '../integrationQueryKeys';
import { BANK_CATALOG, SBER } from './bankCatalog';
import { queueHealthLine } from './queueHealthLine';

export type BankConnectionsState = ReturnType<typeof useBankConnections>;

const syncOf = (id: string) => ['bankConnection', id, 'sync'] as const;

/** By them the server chooses the articles of what it books. */
const rulesSaved = () => afterWritesOf('categorizationRule', 'company');

/** The server returns it masked. */
const accountIn = (connections: readonly BankConnection[], id: string) =>
  connections.find((one) => one.id === id)?.metadataJson?.sber?.accountNumberMasked;
/** Its last digits, which tell one account from another. */
const endOf = (account?: string | null) => account?.slice(-4) ?? '';
const isSameAccount = (typed: string, masked?: string | null) =>
  typed.endsWith(endOf(masked) || '-');

const isWebUrl = (url: unknown) => typeof url === 'string' && /^https?:\/\//i.test(url.trim());

export function useBankConnections(isShown: boolean) {
  const newConnection = useRecordForm({
    record: ['bankConnection'],
    empty: { legalEntityId: '', provider: SBER, label: '' },
  });
  useAskOnBack(typedIn(newConnection, ({ label }) => [label]));
  const legalEntity = useLegalEntityChoice(newConnection, isShown);
  const { filterId, chosenId } = legalEntity;
  const { items: connections, query: connectionsQ } = useList(
    {
      queryKey: keys.bankConnections(filterId),
      queryFn: () => listBankConnections(filterId || undefined),
    },
    isShown,
  );
  const { data: health, isError: hasHealthFailed } = useQuery({
    queryKey: keys.queueHealth,
    queryFn: getQueueHealth,
    enabled: isShown,
    refetchInterval: usePollInterval(30_000),
  });

  const noAccounts: Record<string, string> = Object.fromEntries(
    connections.map(({ id }) => [id, '']),
  );
  const typedAccounts = useRecordForm({ empty: noAccounts });
  // One that has been saved stays in its field.
  const unsavedIn = ([id, typed = '']: [string, string?]) =>
    !isSameAccount(typed, accountIn(connections, id)) && typed;
  useAskOnBack(typedIn(typedAccounts, (typed) => Object.entries(typed).map(unsavedIn)));
  const guard = useOverwriteGuard<Record<string, string>>(
    {
      store: typedAccounts.store,
      getChanges: () =>
        Object.fromEntries(
          Object.entries(typedAccounts.getChanges()).map(([id, typed]) => [id, endOf(typed)]),
        ),
    },
    (id) => endOf(accountIn(connections, id)),
    () =>
      ({ masked }) =>
        `Кто-то уже изменил расчётный счёт: «${masked}». Если повторить, останется ваш вариант.`,
  );

  const createM = useAction(
    async () => {
      legalEntity.showChosen();
      await newConnection.submit(
        ({ provider, label }) => {
          if (!BANK_CATALOG.some((bank) => bank.provider === provider && bank.available)) {
            throw new Error('Выберите банк с доступным подключением');
          }
          return createBankConnection({
            legalEntityId: chosenId,
            provider,
            label: label.trim() || null,
          });
        },
        { clear: ['label'] },
      );
      notifyInfo('Подключение создано. Укажите расчётный счёт и подтвердите доступ к банку.');
    },
    { record: ['bankConnection'], errorText: errMsg },
  );

  const saveAccountM = useAction(
    async (id: string) => {
      const sberAccountNumber = typedAccounts.getValues()[id] ?? '';
      const { data } = await connectionsQ.refetch();
      const masked = accountIn(asItems(data), id) ?? '';
      guard.check({ [id]: endOf(masked), masked });
      await guard.send({ [id]: endOf(sberAccountNumber) }, () =>
        patchBankConnection(id, { sberAccountNumber }),
      );
      notifyInfo('Номер счёта сохранён.');
    },
    { record: (id) => ['bankConnection', id], errorText: errMsg },
  );

  const authorizeM = useAction(
    async (id: string) => {
      const hasLeft = watchScreen();
      const { authorizeUrl } = await getSberOAuthAuthorizeUrl(id);
      if (hasLeft()) {
        return notifyInfo('Страница банка готова. Чтобы открыть её, подтвердите доступ ещё раз.');
      }
      const isOpened = isWebUrl(authorizeUrl) && (await openExternalLink(authorizeUrl));
      if (!isOpened) throw new Error('Не удалось открыть страницу банка.');
    },
    { record: (id) => ['bankConnection', id, 'access'], errorText: errMsg },
  );

  const enqueueM = useAction(
    async (id: string) => {
      await rulesSaved();
      // Without a response it may run all the same.
      await enqueueBankSberSync(id).finally(
        () => void refetchAfterSync('sber', ['operation'], keys.all),
      );
      notifyInfo('Синхронизация запущена в фоне.');
    },
    { record: syncOf, changes: ['bankConnection'], errorText: errMsg },
  );

  const applyM = useAction(
    async (id: string) => {
      await rulesSaved();
      const { applied, skippedDuplicate, transactionCount } = await applySberBankToMoney(id);
      notifyInfo(
        `Проведено: ${applied}, дубликатов: ${skippedDuplicate}, операций в периоде: ${transactionCount}.`,
      );
    },
    { record: syncOf, changes: ['operation', 'bankConnection'], errorText: errMsg },
  );

  return {
    legalEntity,
    connections,
    connectionsQ,
    healthLine: queueHealthLine(health, hasHealthFailed),
    newConnection,
    typedAccounts,
    createM,
    saveAccountM,
    authorizeM,
    enqueueM,
    applyM,
  };
}

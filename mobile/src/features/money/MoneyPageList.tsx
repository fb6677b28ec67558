import {
  createContext,
  type ReactNode,
  useContext,
  useDeferredValue,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { CardSlice } from '@/components/layout/Card';
import { List } from '@/components/lists/List';
import type { ListHandle } from '@/components/lists/listProps';
import { space } from '@/theme/scale';
import { ShownCard } from '@/uiVisibility/pageCardContext';
import { ArticleDrilldownCard } from './articles/ArticleDrilldownCard';
import { ArticleDrilldownHead } from './articles/ArticleDrilldownHead';
import { MoneyStateContext, OperationRowContext, type OperationRowState } from './moneyContexts';
import {
  articleRows,
  formPlaceOf,
  journalRows,
  latestRows,
  type MoneyRow,
  moneyRowKey,
} from './moneyRows';
import { JournalEnd, JournalHead } from './operations/JournalHead';
import { LatestHead, LatestMore, LatestOperation } from './operations/LatestOperations';
import { operationRow } from './operations/operationRow';
import { RegistryCard } from './operations/RegistryCard';
import type { MoneyScreenState } from './useMoneyScreenState';

type MoneyPageListProps = {
  s: MoneyScreenState;
  /** All that stands above the operations: the title, the filters, the cards' chips and blocks. */
  children: ReactNode;
};

/**
 * The money page is one list, because a year has thousands of operations: the registry's journal
 * and the operations of an article are its rows, all the rest is its header. It stands inside a
 * `MobilePageCardProvider`, which tells whether the registry is the card on show.
 */
export function MoneyPageList({ s, children }: MoneyPageListProps) {
  const list = useRef<ListHandle>(null);
  const headerHeight = useRef(0);
  const shownCard = useContext(ShownCard);
  const [isLatestOpen, setLatestOpen] = useState(false);
  const { bankOpsSorted, operationsListFiltered, registryExpanded } = s;
  const { drilldownItemId, drilldownItemOperations } = s;
  // The balances stand above them and need not wait until they are drawn.
  const latest = useDeferredValue(
    shownCard === 'balances_ops'
      ? latestRows(bankOpsSorted, isLatestOpen, () => setLatestOpen((open) => !open))
      : NONE,
  );

  // Kept by hand: the compiler would make thousands of rows anew whenever the record changes.
  const rows = useMemo(
    () => [
      ...latest,
      ...(shownCard === 'registry' ? journalRows(operationsListFiltered, registryExpanded) : NONE),
      ...(drilldownItemId ? articleRows(drilldownItemOperations) : NONE),
    ],
    [
      latest,
      shownCard,
      operationsListFiltered,
      registryExpanded,
      drilldownItemId,
      drilldownItemOperations,
    ],
  );

  // The article's operations open below the block with the articles, out of sight.
  useEffect(() => {
    if (!drilldownItemId) return;
    const timer = setTimeout(() => list.current?.scrollToOffset({ offset: headerHeight.current }));
    return () => clearTimeout(timer);
  }, [drilldownItemId]);

  const rowState: OperationRowState = {
    accountById: s.accountById,
    accountNameById: s.accountNameById,
    itemNameById: s.itemNameById,
    counterpartyNameById: s.counterpartyNameById,
    cashOrderBusyId: s.cashOrderBusyId,
    openCashOrderPdf: s.openCashOrderPdf,
    canManageMoney: s.canManageMoney,
    canEmployeeEditOp: s.canEmployeeEditOp,
    canShowEditOperation: s.canShowEditOperation,
    editOp: s.editOp,
    formPlace: formPlaceOf(rows, s.editOp?.id, s.editPlace),
    startEditOperation: s.startEditOperation,
    deleteOpAiM: s.deleteOpAiM,
    requestDeleteOperation: s.requestDeleteOperation,
  };

  return (
    <MoneyStateContext value={s}>
      <OperationRowContext value={rowState}>
        <HeadContent value={children}>
          <List
            ref={list}
            data={rows}
            keyExtractor={moneyRowKey}
            getItemType={rowKind}
            renderItem={renderRow}
            contentContainerStyle={styles.page}
            ListHeaderComponent={
              <View
                style={styles.header}
                onLayout={({ nativeEvent }) => {
                  headerHeight.current = nativeEvent.layout.height;
                }}
              >
                <Head />
              </View>
            }
          />
        </HeadContent>
      </OperationRowContext>
    </MoneyStateContext>
  );
}

const NONE: MoneyRow[] = [];

/** So the list itself isn't drawn again when only what stands above its rows changes. */
const HeadContent = createContext<ReactNode>(null);
const Head = () => useContext(HeadContent);

const rowKind = ({ kind }: MoneyRow) => kind;

const renderRow = ({ item }: { item: MoneyRow }) => <Row row={item} />;

function Row({ row }: { row: MoneyRow }) {
  const isHead = row.kind === 'latest' || row.kind === 'journal' || row.kind === 'article';
  return (
    <CardSlice
      first={isHead}
      last={row.isLast}
      style={'operation' in row ? operationRow.facts : row.kind === 'article' && styles.article}
    >
      {'operation' in row ? <Operation row={row} /> : <Surroundings row={row} />}
    </CardSlice>
  );
}

function Operation({ row }: { row: Extract<MoneyRow, { operation: unknown }> }) {
  const s = useContext(OperationRowContext);
  if (!s) return null;
  switch (row.kind) {
    case 'latestOperation':
      return <LatestOperation s={s} operation={row.operation} />;
    case 'operation':
      return <RegistryCard s={s} operation={row.operation} />;
    case 'articleOperation':
      return <ArticleDrilldownCard s={s} operation={row.operation} />;
  }
}

/** What stands above and below the operations of a card. */
function Surroundings({ row }: { row: Exclude<MoneyRow, { operation: unknown }> }) {
  const s = useContext(MoneyStateContext);
  if (!s) return null;
  switch (row.kind) {
    case 'latest':
      return <LatestHead s={s} />;
    case 'latestMore':
      return <LatestMore {...row} />;
    case 'journal':
      return <JournalHead s={s} />;
    case 'journalEnd':
      return <JournalEnd s={s} />;
    case 'article':
      return <ArticleDrilldownHead s={s} />;
  }
}

const styles = StyleSheet.create({
  // The last row comes clear of the assistant's button.
  page: { padding: space.l, paddingBottom: 88 },
  header: { gap: space.m, paddingBottom: space.m },
  article: { marginTop: space.m },
});

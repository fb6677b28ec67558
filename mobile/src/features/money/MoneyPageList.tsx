import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CardSlice } from '../../components/Card';
import { List } from '../../components/List';
import type { ListHandle } from '../../components/listProps';
import { space } from '../../theme/scale';
import { DrawnCard } from '../../uiVisibility/pageCardContext';
import { ArticleDrilldownCard } from './ArticleDrilldownCard';
import { ArticleDrilldownHead } from './ArticleDrilldownHead';
import { JournalEnd, JournalHead } from './JournalHead';
import { LatestHead, LatestMore, LatestOperation } from './LatestOperations';
import { articleRows, journalRows, latestRows, type MoneyRow, moneyRowKey } from './moneyRows';
import { RegistryCard } from './RegistryCard';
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
  const drawnCard = useContext(DrawnCard);
  const [isLatestOpen, setLatestOpen] = useState(false);
  const { bankOpsSorted, operationsListFiltered, registryExpanded } = s;
  const { drilldownItemId, drilldownItemOperations } = s;
  const latest =
    drawnCard === 'balances_ops'
      ? latestRows(bankOpsSorted, isLatestOpen, () => setLatestOpen((open) => !open))
      : [];
  const journal =
    drawnCard === 'registry' ? journalRows(operationsListFiltered, registryExpanded) : [];
  const article = drilldownItemId ? articleRows(drilldownItemOperations) : [];

  // The article's operations open below the block with the articles, out of sight.
  useEffect(() => {
    if (!drilldownItemId) return;
    const timer = setTimeout(() => list.current?.scrollToOffset({ offset: headerHeight.current }));
    return () => clearTimeout(timer);
  }, [drilldownItemId]);

  return (
    <MoneyRecord value={s}>
      <List
        ref={list}
        data={[...latest, ...journal, ...article]}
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
            {children}
          </View>
        }
      />
    </MoneyRecord>
  );
}

/** The screen's record for the rows, which the list draws from outside the component. */
const MoneyRecord = createContext<MoneyScreenState | null>(null);

const rowKind = ({ kind }: MoneyRow) => kind;

const renderRow = ({ item }: { item: MoneyRow }) => <Row row={item} />;

function Row({ row }: { row: MoneyRow }) {
  const isHead = row.kind === 'latest' || row.kind === 'journal' || row.kind === 'article';
  return (
    <CardSlice first={isHead} last={row.isLast} style={row.kind === 'article' && styles.article}>
      <Content row={row} />
    </CardSlice>
  );
}

function Content({ row }: { row: MoneyRow }) {
  const s = useContext(MoneyRecord);
  if (!s) return null;
  switch (row.kind) {
    case 'latest':
      return <LatestHead s={s} />;
    case 'latestOperation':
      return <LatestOperation s={s} operation={row.operation} />;
    case 'latestMore':
      return <LatestMore {...row} />;
    case 'journal':
      return <JournalHead s={s} />;
    case 'operation':
      return <RegistryCard s={s} operation={row.operation} />;
    case 'journalEnd':
      return <JournalEnd s={s} />;
    case 'article':
      return <ArticleDrilldownHead s={s} />;
    case 'articleOperation':
      return <ArticleDrilldownCard s={s} operation={row.operation} />;
  }
}

const styles = StyleSheet.create({
  // The last row comes clear of the assistant's button.
  page: { padding: space.l, paddingBottom: 88 },
  header: { gap: space.m, paddingBottom: space.m },
  article: { marginTop: space.m },
});

import { useQuery } from '@tanstack/react-query';
import { useContext, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { type ChronicleEvent, fetchChronicle, fetchChronicleMe } from '@/api/chronicleApi';
import { Pager } from '@/components/controls/Pager';
import { AppText } from '@/components/display/AppText';
import { List } from '@/components/lists/List';
import { ListState } from '@/components/lists/ListState';
import type { ListHandle } from '@/components/lists/listProps';
import { formatDayRu } from '@/format/formatDayRu';
import { useAuthProfile } from '@/session/useAuthProfile';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { MobilePageCardProvider, MobilePageCardStrip } from '@/uiVisibility';
import { ShownCard } from '@/uiVisibility/pageCardContext';
import { useShownInterface } from '@/uiVisibility/useUiVisibility';
import { ChronicleEventRow } from './ChronicleEventRow';

const PAGE_SIZE = 30;

const FEEDS = {
  all: { title: 'Вся хроника', fetch: fetchChronicle },
  me: { title: 'Моя хроника', fetch: fetchChronicleMe },
} as const;
type Feed = keyof typeof FEEDS;

/** What has happened in the company, page by page. */
export function ChronicleScreen({ embedded = false }: { embedded?: boolean }) {
  const { colors } = useAppTheme();
  const { profile } = useAuthProfile();
  if (!profile) {
    return (
      <View style={styles.loading}>
        <ActivityIndicator size="large" color={colors.brand600} />
        <AppText tone="textMuted">Загрузка…</AppText>
      </View>
    );
  }
  return (
    <MobilePageCardProvider pageKey="chronicle" enabled>
      <ChroniclePage embedded={embedded} seesCompany={profile.isOwnerOrAdmin} />
    </MobilePageCardProvider>
  );
}

type ChroniclePageProps = { embedded: boolean; seesCompany: boolean };

function ChroniclePage({ embedded, seesCompany }: ChroniclePageProps) {
  const list = useRef<ListHandle>(null);
  const card = useContext(ShownCard);
  const [pages, setPages] = useState({ all: 0, me: 0 });
  // Whoever may see only their own events has no choice to make, whatever card is remembered.
  const feed: Feed = seesCompany && card !== 'events_me' ? 'all' : 'me';
  const isShown = useShownInterface().blockVisible('chronicle', `events_${feed}`);
  const page = pages[feed];
  const offset = page * PAGE_SIZE;
  const eventsQ = useQuery({
    queryKey: ['chronicle', feed, page],
    queryFn: () => FEEDS[feed].fetch({ limit: PAGE_SIZE, offset }),
    enabled: isShown,
  });
  // A disabled query still returns what is cached.
  const data = isShown ? eventsQ.data : undefined;
  const events = data?.items ?? [];
  const total = data?.total ?? 0;
  const { title } = FEEDS[feed];

  const turnTo = (next: number) => {
    setPages({ ...pages, [feed]: next });
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };

  return (
    <List
      ref={list}
      data={rowsOf(events)}
      keyExtractor={keyOf}
      getItemType={kindOf}
      renderItem={renderRow}
      contentContainerStyle={embedded ? styles.embedded : styles.page}
      ListHeaderComponent={
        <View style={styles.head}>
          {!embedded && (
            <View>
              <AppText kind="pageTitle" accessibilityRole="header">
                Хроника
              </AppText>
              <AppText kind="second" tone="textMuted">
                {seesCompany
                  ? 'События компании и ваши действия — постранично.'
                  : 'События, в которых вы участвовали.'}
              </AppText>
            </View>
          )}
          {seesCompany && <MobilePageCardStrip />}
          {isShown && (
            <>
              <AppText kind="cardTitle" accessibilityRole="header">
                {eventsQ.data ? `${title} (${total})` : title}
              </AppText>
              <ListState
                query={eventsQ}
                isEmpty={events.length === 0}
                emptyText="Событий пока нет."
                loadingText="Загрузка…"
              />
            </>
          )}
        </View>
      }
      ListFooterComponent={
        total > PAGE_SIZE ? (
          <View style={styles.foot}>
            <Pager
              text={`${offset + 1}–${offset + events.length} из ${total}`}
              hasBack={page > 0}
              hasForward={offset + PAGE_SIZE < total}
              onBack={() => turnTo(page - 1)}
              onForward={() => turnTo(page + 1)}
            />
          </View>
        ) : null
      }
    />
  );
}

type Row =
  | { kind: 'day'; key: string; title: string }
  | { kind: 'event'; event: ChronicleEvent; first: boolean; last: boolean };

/** The events of a day share a card. */
function rowsOf(events: readonly ChronicleEvent[]): Row[] {
  const days = events.map(({ createdAt }) => formatDayRu(createdAt));
  return events.flatMap((event, index): Row[] => {
    const day = days[index] ?? '';
    const first = index === 0 || days[index - 1] !== day;
    const row: Row = { kind: 'event', event, first, last: days[index + 1] !== day };
    return first && day ? [{ kind: 'day', key: `${day} ${event.id}`, title: day }, row] : [row];
  });
}

const keyOf = (row: Row) => (row.kind === 'day' ? row.key : row.event.id);
const kindOf = ({ kind }: Row) => kind;

const renderRow = ({ item }: { item: Row }) =>
  item.kind === 'event' ? (
    <ChronicleEventRow event={item.event} first={item.first} last={item.last} />
  ) : (
    <AppText kind="caption" tone="textMuted" accessibilityRole="header" style={styles.day}>
      {item.title}
    </AppText>
  );

const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: space.m },
  page: { padding: space.l, paddingBottom: 88 },
  embedded: { padding: space.s, paddingBottom: 88 },
  head: { gap: space.m },
  day: { fontWeight: '600', paddingTop: space.m, paddingBottom: space.s, paddingLeft: space.xs },
  foot: { paddingTop: space.l },
});

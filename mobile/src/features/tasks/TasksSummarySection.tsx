import { Pressable, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { radius, space, tabular } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import type { TasksScreenState } from './useTasksScreenState';
import type { TaskQuickStatus } from './visibleTasks';

type Props = { s: TasksScreenState; onPressTile: (tile: TaskQuickStatus) => void };

const TILES: readonly { key: TaskQuickStatus; title: string; isTrouble?: boolean }[] = [
  { key: 'active', title: 'В работе' },
  { key: 'urgent', title: 'Срочные', isTrouble: true },
  { key: 'unread', title: 'Непрочитанные' },
  { key: 'overdue', title: 'Просрочено', isTrouble: true },
  { key: 'done', title: 'Выполнено' },
  { key: 'failed', title: 'Провалено' },
];

export function TasksSummarySection({ s, onPressTile }: Props) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  return (
    <CollapsibleSection title="Статистика задач" storageKey="tasks-summary">
      <View style={styles.grid}>
        {TILES.map(({ key, title, isTrouble }) => {
          const count = s.tasksSummary[key];
          const isOn = s.quickStatus === key;
          return (
            <Pressable
              key={key}
              accessibilityRole="button"
              aria-pressed={isOn}
              aria-label={`${title}: ${count}`}
              onPress={() => onPressTile(key)}
              style={({ pressed }) => [styles.tile, (isOn || pressed) && styles.on]}
            >
              <AppText kind="caption" tone="textSecondary">
                {title}
              </AppText>
              <AppText
                kind="cardTitle"
                tone={isTrouble && count > 0 ? 'dangerText' : 'text'}
                style={styles.count}
              >
                {count}
              </AppText>
            </Pressable>
          );
        })}
      </View>
      <AppText kind="caption" tone="textMuted">
        Сводка по всем видимым задачам при выбранных фильтрах «только мои» и проекта.
        {s.isSummaryFetching ? ' Обновление…' : ''}
      </AppText>
    </CollapsibleSection>
  );
}

const stylesOf = themedStyles((colors) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  tile: {
    flexGrow: 1,
    flexBasis: '45%',
    paddingHorizontal: space.m,
    paddingVertical: 10,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  on: { borderColor: colors.brand600, backgroundColor: colors.accentSoft },
  count: { ...tabular, fontSize: 21, lineHeight: 27, fontWeight: '700' },
}));

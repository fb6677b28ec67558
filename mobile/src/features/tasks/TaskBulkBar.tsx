import { View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { namedOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { CardSlice } from '@/components/layout/Card';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import type { TasksScreenState } from './useTasksScreenState';

type Props = { s: TasksScreenState; isLast: boolean };

/** How many tasks are ticked, and where to; stays in sight while more are ticked further down. */
export function TaskBulkBar({ s, isLast }: Props) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const { bulkMoveTargetProjectId: target, bulkReassignProjectM: move } = s;
  return (
    <CardSlice last={isLast} style={styles.row}>
      <View style={styles.bar}>
        <View style={styles.head}>
          <AppText
            kind="strong"
            tone="brand600"
            accessibilityLiveRegion="polite"
            style={styles.grow}
          >
            Выбрано: {s.bulkSelectedTaskIds.size}
          </AppText>
          <Button
            small
            variant="quiet"
            title="Снять выбор"
            disabled={move.isPending}
            onPress={s.clearBulkSelection}
          />
        </View>
        <View style={styles.head}>
          <View style={styles.grow}>
            <SelectField
              caption="Куда перенести…"
              title="Проект назначения"
              value={target}
              options={[{ id: 'none', label: 'Без проекта' }, ...namedOptions(s.projectsForSelect)]}
              onSelect={s.setBulkMoveTargetProjectId}
            />
          </View>
          <Button
            title={move.isPending ? 'Перенос…' : 'Перенести'}
            busy={move.isPending}
            disabled={target === 'unset'}
            onPress={move.mutate}
          />
        </View>
      </View>
    </CardSlice>
  );
}

const stylesOf = themedStyles((colors) => ({
  row: { paddingVertical: space.s, paddingHorizontal: space.s },
  bar: {
    paddingHorizontal: space.m,
    paddingBottom: space.m,
    borderRadius: radius.field,
    backgroundColor: colors.accentSoft,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
}));

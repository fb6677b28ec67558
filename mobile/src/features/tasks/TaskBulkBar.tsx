import { View } from 'react-native';
import { AppText } from '../../components/AppText';
import { Button } from '../../components/Button';
import { SelectField } from '../../components/SelectField';
import { type PartProps, recordPart } from '../../lib/recordPart';
import { radius, space } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { themedStyles } from '../../theme/themedStyles';
import type { TasksScreenState } from './useTasksScreenState';

const READS = [
  'canMoveTasks',
  'bulkSelectedTaskIds',
  'bulkMoveTargetProjectId',
  'setBulkMoveTargetProjectId',
  'clearBulkSelection',
  'bulkReassignProjectM',
  'projectsForSelect',
] as const;

type Props = PartProps<TasksScreenState, typeof READS>;

export const TaskBulkBar = recordPart<Props>(READS, BulkBar);

/** While tasks are ticked: how many, and where to. */
function BulkBar({ s }: Props) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const { bulkMoveTargetProjectId: target, bulkReassignProjectM: move } = s;
  if (!s.canMoveTasks || s.bulkSelectedTaskIds.size === 0) return null;
  const projects = s.projectsForSelect.map(({ id, name }) => ({ id, label: name }));
  return (
    <View style={styles.bar}>
      <View style={styles.head}>
        <AppText kind="strong" tone="brand600" accessibilityLiveRegion="polite" style={styles.grow}>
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
            options={[{ id: 'none', label: 'Без проекта' }, ...projects]}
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
  );
}

const stylesOf = themedStyles((colors) => ({
  bar: {
    padding: space.m,
    paddingTop: space.xs,
    gap: space.xs,
    borderRadius: radius.field,
    backgroundColor: colors.accentSoft,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
}));

import ListFilter from 'lucide-react-native/icons/list-filter';
import { StyleSheet, View } from 'react-native';
import type { TaskStatus } from '@/api/tasksApi';
import { CheckBox } from '@/components/controls/CheckBox';
import { CheckMark } from '@/components/controls/CheckMark';
import { Chip } from '@/components/controls/Chips';
import { AppText } from '@/components/display/AppText';
import { FormText } from '@/components/fields/FormFields';
import { labelOptions, namedOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { control, space } from '@/theme/scale';
import type { TaskDirectories } from '../state/useTaskDirectories';
import type { TaskFilters } from '../state/useTaskFilters';
import type { TaskRights } from '../state/useTaskRights';
import { TASK_STATUS_LABELS } from '../taskConstants';
import type { TaskSortKey } from '../visibleTasks';

type Props = { s: TaskRights & TaskFilters & TaskDirectories };

const STATUSES = [{ id: '', label: 'Все статусы' }, ...labelOptions(TASK_STATUS_LABELS)];

const SORTS: { id: TaskSortKey; label: string }[] = [
  { id: 'updatedAt', label: 'По последней активности' },
  { id: 'priority', label: 'По приоритету' },
  { id: 'deadlineAt', label: 'По сроку' },
  { id: 'status', label: 'По статусу' },
];

export function TasksFilterToolbar({ s }: Props) {
  const { filterToolbarOpen: isOpen, setFilterToolbarOpen } = s;
  return (
    <View style={styles.column}>
      <View style={styles.chip}>
        <Chip
          icon={ListFilter}
          title={isOpen ? 'Скрыть фильтры' : 'Фильтры списка'}
          selected={isOpen}
          onPress={() => setFilterToolbarOpen(!isOpen)}
        />
      </View>
      {isOpen && <Filters s={s} />}
    </View>
  );
}

function Filters({ s }: Props) {
  const { onFilterStatusChange, setSortBy, filterMine, setFilterMine } = s;
  return (
    <>
      <SelectField
        caption="Статус"
        value={s.filterStatus}
        options={STATUSES}
        onSelect={(id) => onFilterStatusChange(id as TaskStatus | '')}
      />
      {s.canReadProjects && (
        <SelectField
          caption="Проект"
          value={s.filterProjectId}
          options={[
            { id: '', label: 'Все проекты' },
            { id: 'none', label: 'Без проекта' },
            ...namedOptions(s.projectsForSelect),
          ]}
          query={s.projectsQ}
          onSelect={s.setFilterProjectId}
        />
      )}
      <SelectField
        caption="Сортировка"
        value={s.sortBy}
        options={SORTS}
        onSelect={(id) => setSortBy(id as TaskSortKey)}
      />
      <FormText
        form={s.searchForm}
        name="searchQuery"
        placeholder="Поиск…"
        returnKeyType="search"
        autoCorrect={false}
      />
      {s.isManagerOrAbove && (
        <CheckBox
          checked={filterMine}
          onPress={() => setFilterMine(!filterMine)}
          style={styles.mine}
        >
          <CheckMark checked={filterMine} />
          <AppText>Только мои задачи</AppText>
        </CheckBox>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  column: { gap: space.s },
  chip: { flexDirection: 'row' },
  mine: { minHeight: control.small, flexDirection: 'row', alignItems: 'center', gap: space.m },
});

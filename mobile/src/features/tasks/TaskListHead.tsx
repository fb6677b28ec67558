import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { CardSlice } from '@/components/layout/Card';
import { EmptyState, FailedState } from '@/components/lists/ListState';
import { useOpenModule } from '@/navigation/useOpenModule';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { TasksFilterToolbar } from './TasksFilterToolbar';
import { TASK_PAGE_SIZE } from './taskConstants';
import type { TasksScreenState } from './useTasksScreenState';

type TaskListHeadProps = {
  s: TasksScreenState;
  isOpen: boolean;
  onToggle: () => void;
  /** No rows follow. */
  isAlone: boolean;
};

/** The top of the list's card; the tasks themselves are rows of the page. */
export function TaskListHead({ s, isOpen, onToggle, isAlone }: TaskListHeadProps) {
  const { colors } = useAppTheme();
  const Chevron = isOpen ? ChevronUp : ChevronDown;
  return (
    <CardSlice first last={isAlone} style={styles.slice}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={onToggle}
        style={styles.title}
      >
        <AppText kind="cardTitle" style={styles.grow}>
          Список задач
        </AppText>
        <Chevron size={20} color={colors.textMuted} strokeWidth={2} />
      </Pressable>
      {isOpen && (
        <View style={styles.body}>
          <View style={styles.row}>
            <AppText kind="strong" style={styles.grow}>
              Задачи
            </AppText>
            {s.canReadProjects && <ProjectsLink />}
          </View>
          {!s.isOwnerOrAdmin && (
            <AppText kind="caption" tone="textMuted">
              Вы видите задачи, где вы участник, а также задачи проектов, в которых вы состоите.
            </AppText>
          )}
          <TasksFilterToolbar s={s} />
          <ListNotes s={s} />
        </View>
      )}
    </CardSlice>
  );
}

function ProjectsLink() {
  const openModule = useOpenModule();
  return <Button small variant="quiet" title="Проекты" onPress={() => openModule('projects')} />;
}

/** What there is to say about the page of tasks: loading, failed, how many, none. */
function ListNotes({ s }: { s: TasksScreenState }) {
  const { tasksQ } = s;
  const shown = s.tasksFilteredSorted.length;
  const pages = Math.max(1, Math.ceil(s.tasksTotal / TASK_PAGE_SIZE));
  if (tasksQ.isLoading) return <AppText tone="textMuted">Загрузка…</AppText>;
  return (
    <>
      {tasksQ.error && (
        <FailedState error={tasksQ.error} busy={tasksQ.isFetching} onRetry={tasksQ.refetch} />
      )}
      {s.tasksTotal > 0 && (
        <AppText kind="caption" tone="textMuted">
          {`${shown} из ${s.tasksTotal} · стр. ${s.taskListPage + 1}/${pages}`}
          {s.isSearching ? ' · поиск на странице' : ''}
        </AppText>
      )}
      {s.tasks.length > 0 && shown === 0 && <EmptyState text="Нет задач с таким поиском." />}
    </>
  );
}

const styles = StyleSheet.create({
  slice: { paddingVertical: 0 },
  title: { minHeight: control.main, flexDirection: 'row', alignItems: 'center', gap: space.m },
  body: { gap: space.s, paddingBottom: space.m },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
});

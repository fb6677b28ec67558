import { useRef } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { space } from '@/theme/scale';
import { TaskCardEditor } from './card/TaskCardEditor';
import { TaskClosingFields } from './card/TaskClosingFields';
import { TaskParticipantControls } from './card/TaskParticipantControls';
import { TaskProcessCard } from './card/TaskProcessCard';
import { TaskStatusBar } from './card/TaskStatusBar';
import { TaskSummaryCard } from './card/TaskSummaryCard';
import type { TasksScreenState } from './useTasksScreenState';

/** The card of the open task. Its status stays in reach while the rest scrolls. */
export function TaskEditPanel({ s }: { s: TasksScreenState }) {
  const reason = useRef<TextInput>(null);
  return (
    <AppScrollView
      keyboardDismissMode="on-drag"
      stickyHeaderIndices={[0]}
      contentContainerStyle={styles.page}
    >
      <TaskStatusBar s={s} onAskReason={() => reason.current?.focus()} />
      <TaskSummaryCard s={s} />
      <TaskCardEditor s={s} />
      {/* The presentations of the task come here. */}
      <TaskProcessCard s={s} />
      <TaskClosingFields s={s} reasonRef={reason} />
      {s.isManagerOrAbove && <TaskParticipantControls s={s} />}
    </AppScrollView>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: space.l, paddingBottom: space.xxl, gap: space.m },
});

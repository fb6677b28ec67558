import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { focusInput } from '@/components/fields/focusInput';
import { Page } from '@/components/page/Page';
import { PresentationEntitySectionMobile } from '@/features/presentations/PresentationEntitySectionMobile';
import type { TasksScreenState } from '../useTasksScreenState';
import { TaskCardEditor } from './TaskCardEditor';
import { TaskClosingFields } from './TaskClosingFields';
import { TaskParticipantControls } from './TaskParticipantControls';
import { TaskProcessCard } from './TaskProcessCard';
import { TaskStatusBar } from './TaskStatusBar';
import { TaskSummaryCard } from './TaskSummaryCard';

/** The tab "Карточка" of the open task. The status bar stays in place while the rest scrolls. */
export function TaskEditPanel({ s }: { s: TasksScreenState }) {
  const reasonRef = useRef<TextInput>(null);
  const processContext = s.processContextQ.data;
  return (
    <>
      <TaskStatusBar s={s} onFocusReason={() => focusInput(reasonRef.current)} />
      <Page keyboardDismissMode="on-drag">
        {s.selected && <TaskSummaryCard task={s.selected} />}
        <TaskCardEditor s={s} />
        {s.selected?.id ? <PresentationEntitySectionMobile taskId={s.selected.id} /> : null}
        {processContext && <TaskProcessCard context={processContext} />}
        <TaskClosingFields s={s} reasonRef={reasonRef} />
        {s.isManagerOrAbove && <TaskParticipantControls s={s} />}
      </Page>
    </>
  );
}

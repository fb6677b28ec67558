import { useRef, useState } from 'react';
import type { KeptValues } from '@/navigation/KeptTab';
import type { LeaveProject } from './card/useProjectEditing';

/** A new object for each choice, so that choosing the open project again scrolls to it again. */
type Opened = { projectId: string; highlightEmailId?: string; kept: KeptValues };

/** The project whose card is on the screen. */
export function useOpenedProject() {
  const [opened, setOpened] = useState<Opened | null>(null);
  const leaveRef = useRef<LeaveProject>(null);
  return {
    opened,
    leaveRef,
    close: () => setOpened(null),
    open: (projectId: string, highlightEmailId?: string) => {
      if (opened?.projectId === projectId) {
        // Folding the card keeps what was typed into it.
        setOpened({ ...opened, highlightEmailId });
        return;
      }
      const open = () => setOpened({ projectId, highlightEmailId, kept: new Map() });
      if (opened && leaveRef.current) leaveRef.current(open);
      else open();
    },
  };
}

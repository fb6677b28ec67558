import { useRef, useState } from 'react';
import { type Leaving, leaveForm } from '@/data/leaveForm';
import type { KeptValues } from '@/navigation/KeptTab';
import { useAskOnBack } from '@/uiVisibility';

/** A new object for each choice, so that choosing the open project again scrolls to it again. */
type Opened = { projectId: string; highlightEmailId?: string; kept: KeptValues };

/** The project whose card is on the screen. */
export function useOpenedProject() {
  const [opened, setOpened] = useState<Opened | null>(null);
  const unsavedRef = useRef<Leaving>(null);
  const unsaved: Leaving = {
    hasUnsent: () => opened !== null && unsavedRef.current?.hasUnsent() === true,
    reset: () => unsavedRef.current?.reset(),
  };
  useAskOnBack(unsaved);
  return {
    opened,
    unsavedRef,
    close: () => setOpened(null),
    open: (projectId: string, highlightEmailId?: string) => {
      if (opened?.projectId === projectId) {
        // Folding the card keeps what was typed into it.
        setOpened({ ...opened, highlightEmailId });
        return;
      }
      leaveForm(unsaved, () => setOpened({ projectId, highlightEmailId, kept: new Map() }));
    },
  };
}

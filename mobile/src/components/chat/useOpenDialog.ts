import { useRef, useState } from 'react';

/** Which dialog of an assistant's chat is open: the first one listed, until the user chooses. */
export function useOpenDialog(firstDialogId: string | undefined) {
  // Undefined while nothing is chosen, null for a new dialog that the next send creates.
  const [choice, setChoice] = useState<string | null>();
  // Stored, not derived: the open dialog must not change when the list is reordered.
  if (choice === undefined && firstDialogId) setChoice(firstDialogId);
  const choices = useRef(0);
  return {
    dialogId: choice ?? null,
    isNewDialog: choice === null,
    openDialog: (id: string | null) => {
      choices.current += 1;
      setChoice(id);
    },
    /** For a deleted dialog: the first one listed opens in its place. */
    closeDialog: (id: string) => setChoice((open) => (open === id ? undefined : open)),
    /** Call it before a request. The result opens a dialog unless the user has chosen one since. */
    openerAfterRequest: () => {
      const before = choices.current;
      return (id: string | null | undefined) => {
        if (choices.current === before) setChoice((open) => id || (open ?? undefined));
      };
    },
  };
}

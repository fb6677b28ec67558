import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { ChatStore } from './chatStore';

/** Which dialog of an assistant's chat is open: the first one listed, until the user chooses. */
export function useOpenDialog(chat: ChatStore, firstDialogId: string | undefined) {
  const chosen = useStore(chat, ({ dialogId }) => dialogId);
  // Stored, not derived: the open dialog must not change when the list is reordered.
  useEffect(() => {
    if (chosen === undefined && firstDialogId) chat.setState({ dialogId: firstDialogId });
  }, [chat, chosen, firstDialogId]);

  const choose = (dialogId: string | null | undefined) =>
    chat.setState(({ choices }) => ({ dialogId, choices: choices + 1 }));
  return {
    dialogId: (chosen === undefined ? firstDialogId : chosen) ?? null,
    isNewDialog: chosen === null,
    openDialog: (id: string | null) => choose(id),
    /** For a deleted dialog: the first one listed opens in its place. */
    closeDialog: (id: string) => {
      if (chat.getState().dialogId === id) choose(undefined);
    },
    /**
     * Call it before a request. The result opens a dialog unless the user has opened or deleted one
     * since.
     */
    openerAfterRequest: () => {
      const before = chat.getState().choices;
      return (id: string | null | undefined) => {
        const { choices, dialogId } = chat.getState();
        if (choices === before) chat.setState({ dialogId: id || (dialogId ?? undefined) });
      };
    },
  };
}

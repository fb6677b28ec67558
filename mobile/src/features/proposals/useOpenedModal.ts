import { createStore, useStore } from 'zustand';
import type { Proposal } from '@/api/proposalsApi';
import { useKeptState } from '@/navigation/useKeptState';
import type { ProposalEntityContext } from './proposalQueries';

type Modal =
  // The owner as it was then: a change of its counterparty must not reach an open wizard.
  | { kind: 'wizard'; editId: string | null; context: ProposalEntityContext }
  | { kind: 'mail'; proposal: Proposal };
type Opening = Modal & { draftId: string };

let draftCount = 0;
const newOpening = (modal: Modal): Opening => ({
  ...modal,
  draftId: `proposal-draft-${++draftCount}`,
});

/** The wizard or e-mail that is open. It comes back after another screen has covered the host. */
export function useOpenedModal(ownerId: string | undefined) {
  const [store] = useKeptState(`proposal-modal-${ownerId}`, () =>
    createStore<Opening | null>(() => null),
  );
  const opened = useStore(store);
  return {
    opened,
    open: (modal: Modal) => store.setState(newOpening(modal), true),
    // A request that ends late closes only its own modal.
    close: () => store.setState((now) => (now === opened ? null : now), true),
  };
}

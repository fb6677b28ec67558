import { createStore, useStore } from 'zustand';
import { useKeptState } from '@/navigation/useKeptState';

type Opening = { id: string };

/** Which shipment a host shows in the detail modal. A host inside a modal passes `keptAs`. */
export function useOpenShipment(keptAs?: string) {
  const [store] = useKeptState(keptAs, () => createStore<Opening | null>(() => null));
  const opening = useStore(store);
  return {
    shipmentId: opening?.id ?? null,
    open: (id: string) => store.setState({ id }),
    /** For a result that comes late: what the user has opened meanwhile stays. */
    openIfNone: (id: string) => store.setState((now) => now ?? { id }),
    // A post that ends late closes only its own opening.
    close: () => store.setState((now) => (now === opening ? null : now)),
  };
}

import { createStore, useStore } from 'zustand';
import { useKeptState } from '@/navigation/useKeptState';

/** Which shipment a host shows in the detail modal. A host inside a modal passes `keptAs`. */
export function useOpenShipment(keptAs?: string) {
  const [store] = useKeptState(keptAs, () => createStore<string | null>(() => null));
  const shipmentId = useStore(store);
  const open = store.setState;
  // A post that ends late closes only its own shipment, not the one opened meanwhile.
  const close = () => open((now) => (now === shipmentId ? null : now));
  return { shipmentId, open, close };
}

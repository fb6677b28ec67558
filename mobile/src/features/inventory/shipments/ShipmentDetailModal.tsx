import { lazyModal } from '@/components/layout/lazyScreen';

const OpenShipment = lazyModal(() => import('./OpenShipment').then((m) => m.OpenShipment));

type Props = { shipmentId: string | null; onClose: () => void; canWrite: boolean };

/** Visible while `shipmentId` is set. Each opening starts from the shipment as the server has it. */
export const ShipmentDetailModal = ({ shipmentId, ...props }: Props) =>
  shipmentId ? <OpenShipment key={shipmentId} shipmentId={shipmentId} {...props} /> : null;

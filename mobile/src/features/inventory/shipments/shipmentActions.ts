import {
  importExternalShipment,
  printShipment,
  type Shipment,
  type ShipmentDocType,
} from '@/api/inventory/shipments';
import { invalidate } from '@/data/invalidate';
import { useDownload } from '@/files/useDownload';
import { prepareUserUploadAsset } from '@/files/userUpload';
import { useUpload } from '@/files/useUpload';
import { ownMessage } from '@/lib/errorTexts';
import { formOfFiles } from '@/lib/multipart';
import type { PickedAsset } from '@/platform/filePickers';
import { notifySuccess } from '@/toast';
import { inventoryKeys } from '../inventoryKeys';

/** Also refetches the balances, which posting changes. */
export const refreshShipments = () => invalidate('shipment', inventoryKeys.shipments);

export type PrintRequest = { id: string; type: ShipmentDocType };

export const usePrintShipment = () =>
  useDownload(
    async ({ id, type }: PrintRequest) => ({
      ...(await printShipment(id, type)),
      title: 'Документ отгрузки',
    }),
    { open: 'share', rowId: ({ id, type }) => `${id}:${type}`, errorText: ownMessage },
  );

async function prepareShipmentFile(asset: PickedAsset) {
  const prepared = await prepareUserUploadAsset(asset);
  return {
    ...prepared,
    name: prepared.name || 'shipment.pdf',
    mimeType: prepared.mimeType || 'application/pdf',
  };
}

type ImportFields = { counterpartyId: string; dealId?: string; warehouseId?: string };

type ImportOptions = {
  pick?: () => Promise<PickedAsset[]>;
  keptAs?: string;
  onImported?: (shipment: Shipment) => void;
};

/** Picks an outside document and has the server read it into a draft. Empty fields are not sent. */
export const useImportShipment = ({ pick, keptAs, onImported }: ImportOptions) =>
  useUpload(
    async ([file], fields: ImportFields) => {
      const form = formOfFiles('file', file);
      for (const [name, value] of Object.entries(fields)) {
        if (value) form.append(name, value);
      }
      const shipment = await importExternalShipment(form);
      onImported?.(shipment);
      notifySuccess('Отгрузка импортирована');
      await refreshShipments();
    },
    { pick, keptAs, prepare: prepareShipmentFile, errorText: ownMessage },
  );

/*
 * Covers the life of a shipment on the backend: it is created or read from an outside document,
 * edited, posted or cancelled, listed and printed. Outside lines may lack a product, and
 * mapShipmentLines ties them to one. The calls that update, map, post, cancel or delete have no
 * typed result, so a caller that needs the new state has to fetch the shipment again.
 */
import { apiPostForm, apiPostJsonBlobWithMeta, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import type { MultipartForm } from '@/lib/multipart';

export type ShipmentStatus = 'draft' | 'posted' | 'cancelled';

/** "internal" was made from stock in the app, "external" read from an outside document. */
export type ShipmentType = 'internal' | 'external';

export type ShipmentLine = {
  id: string;
  /** Absent on an outside line that nobody has matched to a product yet. */
  productId?: string | null;
  /** Absent: the shipment's own warehouse. */
  warehouseId?: string | null;
  productSku?: string | null;
  productName?: string | null;
  externalSku?: string | null;
  nameSnapshot?: string | null;
  unitSnapshot?: string | null;
  /**
   * Quantities and amounts are texts and need parsing before arithmetic: "1" + "2" would give
   * "12".
   */
  quantity: string;
  unitPrice?: string | null;
  lineAmount?: string | null;
};

export type Shipment = {
  id: string;
  documentDate: string;
  status: ShipmentStatus;
  shipmentType: ShipmentType;
  vatRate: number;
  totalAmount?: string | null;
  totalNetAmount?: string | null;
  totalVatAmount?: string | null;
  note?: string | null;
  counterpartyName?: string | null;
  dealName?: string | null;
  externalDocNumber?: string | null;
  mappingStatus?: string | null;
  /**
   * The confidence is unknown, so its type has to be checked before it is shown or compared.
   */
  importPayload?: { ocrConfidence?: unknown; [field: string]: unknown } | null;
  warehouseId: string;
  /** Rows of the registry come without them. */
  lines?: ShipmentLine[] | null;
};

/**
 * Status and type also admit an empty text, so a form's "all" choice can be passed on as it is;
 * empty values are left out of the query.
 */
type ShipmentFilter = {
  counterpartyId?: string;
  dealId?: string;
  status?: ShipmentStatus | '';
  shipmentType?: ShipmentType | '';
  from?: string;
  to?: string;
  q?: string;
  page?: number;
  limit?: number;
};

/**
 * The registry takes a warehouse but no dates and no shipment type. Omitting those keys turns a
 * filter it would not send into a type error.
 */
type ShipmentRegistryFilter = Omit<ShipmentFilter, 'shipmentType' | 'from' | 'to'> & {
  warehouseId?: string;
};

/**
 * The nullable fields must still be present, so a missing product, warehouse or price is stated as
 * null.
 */
export type ShipmentCreateLine = {
  productId: string | null;
  warehouseId: string | null;
  quantity: string;
  unitPrice: string | null;
};

/**
 * A line has no id here, so an update describes its lines by content and cannot point at stored
 * ones.
 */
export type ShipmentLineInput = ShipmentCreateLine & {
  nameSnapshot?: string;
  externalSku?: string | null;
  unitSnapshot?: string;
};

/** `documentDate` is the day by the user's calendar, "YYYY-MM-DD". */
type ShipmentCreateBody = {
  counterpartyId: string;
  dealId: string;
  warehouseId: string;
  legalEntityId: string | null;
  vatRate: number;
  documentDate: string;
  lines: ShipmentCreateLine[];
};

export type ShipmentUpdateBody = {
  documentDate: string;
  note: string | null;
  vatRate: number;
  lines: ShipmentLineInput[];
};

/**
 * All three ids are required, so a line cannot be matched to a product without also choosing a
 * warehouse.
 */
export type ShipmentLineMapping = { lineId: string; productId: string; warehouseId: string };

export type ShipmentDocType = 'invoice' | 'upd';

export type ShipmentPrintTemplate = {
  docType: ShipmentDocType;
  /** A document template of the company, in place of the form. */
  templateId?: string | null;
  fieldMapping?: Record<string, unknown> | null;
  version: 'form_v1' | 'document-template';
};

/**
 * The order of the keys listed here sets the order in the URL, whatever the order in the filters:
 * { limit: 50, page: 1 } gives page=1&limit=50. A field added to ShipmentFilter has to be added
 * here too, or it would not be sent.
 */
export const listShipments = (filters: ShipmentFilter = {}) =>
  apiRequest<{ items: Shipment[]; total: number }>(
    withQuery(
      '/inventory/shipments',
      query(
        filters,
        'counterpartyId',
        'dealId',
        'status',
        'shipmentType',
        'from',
        'to',
        'q',
        'page',
        'limit',
      ),
    ),
    'GET',
  );

export const listShipmentRegistry = (filters: ShipmentRegistryFilter = {}) =>
  apiRequest(
    withQuery(
      '/inventory/shipments/registry',
      query(filters, 'counterpartyId', 'dealId', 'warehouseId', 'status', 'q', 'page', 'limit'),
    ),
    'GET',
  );

/**
 * Comes as a bare array, without the `items` and `total` of listShipments.
 */
export const listShipmentsByDeal = (dealId: string) =>
  apiRequest<Shipment[]>(path`/inventory/shipments/by-deal/${dealId}`, 'GET');

export const getShipment = (id: string) =>
  apiRequest<Shipment>(path`/inventory/shipments/${id}`, 'GET');

export const createShipment = (body: ShipmentCreateBody) =>
  apiRequest<Shipment>('/inventory/shipments', 'POST', body);

export const updateShipment = (id: string, body: ShipmentUpdateBody) =>
  apiRequest(path`/inventory/shipments/${id}`, 'PATCH', body);

export const mapShipmentLines = (id: string, mappings: ShipmentLineMapping[]) =>
  apiRequest(path`/inventory/shipments/${id}/map-lines`, 'PATCH', { mappings });

/** Writes the shipped goods off the stock. */
export const postShipment = (id: string) =>
  apiRequest(path`/inventory/shipments/${id}/post`, 'POST', {});

export const cancelShipment = (id: string) =>
  apiRequest(path`/inventory/shipments/${id}/cancel`, 'POST', {});

export const deleteShipment = (id: string) =>
  apiRequest(path`/inventory/shipments/${id}`, 'DELETE');

/**
 * The backend's file name wins. `||` makes an empty name count as missing too, and then the type
 * decides: "upd" without a name becomes upd.pdf. The format is fixed to pdf, which the extensions
 * of both fallback names rely on.
 */
export const printShipment = (id: string, type: ShipmentDocType) =>
  apiPostJsonBlobWithMeta(path`/inventory/shipments/${id}/print?type=${type}&format=pdf`, {}).then(
    ({ arrayBuffer, filename }) => ({
      arrayBuffer,
      filename: filename || (type === 'invoice' ? 'schet.pdf' : 'upd.pdf'),
    }),
  );

/** Reads an outside document into a draft whose lines are matched afterwards. */
export const importExternalShipment = (form: MultipartForm) =>
  apiPostForm<Shipment>('/inventory/shipments/import-external', form);

export const listShipmentPrintTemplates = () =>
  apiRequest<ShipmentPrintTemplate[]>('/inventory/shipment-print-templates', 'GET');

/**
 * Offers the ids that can go into an entry's templateId.
 */
export const listShipmentDocumentTemplates = () =>
  apiRequest<{ id: string; name: string }[]>(
    '/inventory/shipment-print-templates/document-templates',
    'GET',
  );

/**
 * The body has no id of its own, so docType is what tells the entries apart.
 */
export const upsertShipmentPrintTemplate = (body: ShipmentPrintTemplate) =>
  apiRequest('/inventory/shipment-print-templates', 'PUT', body);

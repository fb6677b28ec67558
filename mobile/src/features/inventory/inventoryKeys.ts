export const inventoryKeys = {
  warehouses: ['inventory', 'warehouses'],
  products: ['inventory', 'products'],
  groups: ['inventory', 'groups'],
  groupsOf: (warehouseId: string) => ['inventory', 'groups', warehouseId],
  balances: ['inventory', 'balances'],
  balancesOf: (warehouseId: string) => ['inventory', 'balances', warehouseId],
  shipments: ['inventory', 'shipments'],
  shipmentList: (filters: object) => ['inventory', 'shipments', 'list', filters],
  shipment: (id: string) => ['inventory', 'shipments', 'detail', id],
  printTemplates: ['inventory', 'shipment-print-templates'],
  documentTemplates: ['inventory', 'shipment-document-templates'],
} as const;

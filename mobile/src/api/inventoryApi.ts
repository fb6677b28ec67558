export * from './inventory/shipments';
export * from './inventory/stock';

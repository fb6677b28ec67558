export const marketplaceLabel = (code: string) => (code === 'wb' ? 'WB' : 'Ozon');

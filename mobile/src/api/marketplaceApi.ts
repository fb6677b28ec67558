import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type MarketplaceCode = 'wb' | 'ozon';

/** Keys never come back, only whether they are stored. */
export type MarketplaceConnection = {
  id: string;
  marketplace: MarketplaceCode;
  status: string;
  hasApiKey?: boolean | null;
  hasClientId?: boolean | null;
  lastSyncAt?: string | null;
};

export type MarketplaceConnectionInput = {
  marketplace: MarketplaceCode;
  status: 'active';
  apiKey: string;
  /** Ozon alone has one. */
  clientId?: string;
};

export type MarketplaceOrder = {
  id: string;
  marketplace: MarketplaceCode;
  externalOrderId: string;
  normalizedStatus: string;
  amount: string;
  commissionAmount: string;
  currency: string;
};

export type MarketplaceMapping = {
  marketplace: MarketplaceCode;
  productId: string;
  externalSku: string;
};

export type MarketplaceMappingSuggestion = {
  productId: string;
  name: string;
  suggestedExternalSku: string | null;
};

export const listMarketplaceConnections = () =>
  apiRequest<MarketplaceConnection[]>('/marketplace/connections', 'GET');

/** Replaces the connection that the company has to this marketplace. */
export const upsertMarketplaceConnection = (body: MarketplaceConnectionInput) =>
  apiRequest('/marketplace/connections', 'POST', body);

export const syncMarketplace = (marketplace: MarketplaceCode) =>
  apiRequest<{ syncedOrders: number }>('/marketplace/sync', 'POST', { marketplace });

export const listMarketplaceOrders = (limit = 100) =>
  apiRequest<MarketplaceOrder[]>(
    withQuery('/marketplace/orders', query({ limit }, 'limit')),
    'GET',
  );

export const listMarketplaceMappings = (marketplace?: MarketplaceCode) =>
  apiRequest<MarketplaceMapping[]>(
    withQuery('/marketplace/mappings', query({ marketplace }, 'marketplace')),
    'GET',
  );

export const suggestMarketplaceMappings = (marketplace: MarketplaceCode) =>
  apiRequest<MarketplaceMappingSuggestion[]>('/marketplace/mappings/suggest', 'POST', {
    marketplace,
  });

export const createMarketplaceMapping = (body: MarketplaceMapping) =>
  apiRequest('/marketplace/mappings', 'POST', body);

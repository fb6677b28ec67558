import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';

/** A point of sale or another place with a cash desk. */
export type CashLocation = { id: string; name: string };

export type CashShift = {
  id: string;
  /** "open", or anything else for a closed shift. */
  status: string;
  openedAt?: string | null;
  locationId?: string | null;
};

export const listCashLocations = () => apiRequest<CashLocation[]>('/money/cash-locations', 'GET');

/** Without an open shift the response is null or an empty record: only its `status` tells. */
export const getMyOpenShift = () =>
  apiRequest<Partial<CashShift> | null>('/money/shifts/my-open', 'GET');

export const openCashShift = (body: { locationId?: string } = {}) =>
  apiRequest('/money/shifts/open', 'POST', body);

export const closeCashShift = (shiftId: string) =>
  apiRequest(path`/money/shifts/${shiftId}/close`, 'POST', {});

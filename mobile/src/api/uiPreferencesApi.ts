import { apiRequest } from '@/lib/apiClient';
import type { UiDisplayPreferences } from '@/uiPreferences/uiDisplayPreferences';

export const fetchUiDisplayPreferences = () =>
  apiRequest<UiDisplayPreferences>('/ui-display-preferences', 'GET');

export const patchUiDisplayPreferences = (patch: Partial<UiDisplayPreferences>) =>
  apiRequest('/ui-display-preferences', 'PATCH', patch);

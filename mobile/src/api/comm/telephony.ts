import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

/** `status` is "active", "disabled", "suspended" or another word; no limit means no cap. */
export type TelephonyEntitlement = {
  status: string;
  recordingEnabled: boolean;
  minutesUsed: number;
  minutesLimit: number | null;
};

export type TelephonyLine = {
  id: string;
  e164: string;
  status: string;
  isDefault: boolean;
  provisionError: string | null;
};

export type TelephonySettings = {
  entitlement: TelephonyEntitlement | null;
  lines?: TelephonyLine[] | null;
  providerMode?: string | null;
};

export type TelephonySettingsPatch = {
  status?: string;
  recordingEnabled?: boolean;
  recordingRetentionMonths?: number;
};

export type TelephonyUsage = { linesActive: number; linesLimit: number | null };

export type AvailableTelephonyNumber = { e164: string; region?: string | null };

export type TelephonyCall = {
  id: string;
  direction: string;
  status: string;
  durationSec: number | null;
  fromE164: string | null;
  toE164: string | null;
  failReason: string | null;
  startedAt: string | null;
  createdAt: string;
};

/** The text is final once `status` is "ready". */
export type CallTranscript = { status: string; text?: string | null; error?: string | null };

export type TelephonyCallDetail = TelephonyCall & {
  recordingUrl: string | null;
  transcript: CallTranscript | null;
};

export const fetchTelephonySettings = () =>
  apiRequest<TelephonySettings>('/telephony/settings', 'GET');

export const patchTelephonySettings = (body: TelephonySettingsPatch) =>
  apiRequest('/telephony/settings', 'PATCH', body);

export const fetchTelephonyUsage = () => apiRequest<TelephonyUsage>('/telephony/usage', 'GET');

export const fetchAvailableTelephonyNumbers = (
  filters: { region?: string; numberType?: string } = {},
) =>
  apiRequest<AvailableTelephonyNumber[]>(
    withQuery('/telephony/numbers/available', query(filters, 'region', 'numberType')),
    'GET',
  );

/** Without a number the server picks one. */
export const provisionTelephonyLine = (body: { e164?: string; setDefault: boolean }) =>
  apiRequest('/telephony/lines/provision', 'POST', body);

export const releaseTelephonyLine = (lineId: string) =>
  apiRequest(path`/telephony/lines/${lineId}`, 'DELETE');

/** Without a number the server dials the contact's own. */
export const clickToCall = (body: { crmContactId: string; toE164?: string }) =>
  apiRequest<TelephonyCall>('/telephony/calls/click-to-call', 'POST', body);

export const fetchContactCalls = (contactId: string) =>
  apiRequest<TelephonyCall[]>(path`/telephony/contacts/${contactId}/calls`, 'GET');

export const fetchCallDetail = (callId: string) =>
  apiRequest<TelephonyCallDetail>(path`/telephony/calls/${callId}`, 'GET');

export const fetchTelephonyInbox = () =>
  apiRequest<TelephonyCall[]>('/telephony/calls/inbox', 'GET');

export const bindTelephonyCall = (callId: string, crmContactId: string) =>
  apiRequest(path`/telephony/calls/${callId}/bind`, 'POST', { crmContactId });

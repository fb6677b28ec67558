import { isRecord } from '@/format/looseValues';
import { deviceKnownJson, deviceRemove, deviceSet } from '@/platform/deviceStorage';

const UNANSWERED = 'mobile-unanswered-v1';

/**
 * By name, since when the last attempt that could have worked has had no response. On the device:
 * Android may end the app while its user looks elsewhere whether the record is there.
 */
export function storedUnanswered() {
  const stored = deviceKnownJson(UNANSWERED);
  return isRecord(stored) ? stored : {};
}

export const storeUnanswered = (all: Record<string, unknown>) =>
  deviceSet(UNANSWERED, JSON.stringify(all));

export const forgetUnanswered = () => deviceRemove(UNANSWERED);

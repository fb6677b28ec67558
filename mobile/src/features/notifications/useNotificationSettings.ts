import { sendTestPush } from '@/api/notificationDevicesApi';
import {
  fetchNotificationPreferences,
  type NotificationPreferences,
  patchNotificationPreferences,
} from '@/api/notificationPreferencesApi';
import { useNotificationPreferences } from '@/data/notificationPreferences';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { registerMobilePushOnServer, unregisterMobilePushOnServer } from './mobilePush';
import { mergeEventFlagsDto } from './notificationEventFlags';

const DEFAULT_TIME_ZONE = 'Europe/Moscow';

type FlagGroup = 'event' | 'sound';

/** Each flag is a field of its own, so that a save doesn't undo one that was changed elsewhere. */
type NotificationFields = {
  timezone: string;
  dndStart: string;
  dndEnd: string;
  inApp: boolean;
  email: boolean;
  fcm: boolean;
  apns: boolean;
  criticalAlways: boolean;
  soundEnabled: boolean;
  [flag: `${FlagGroup}.${string}`]: boolean;
};

const flagsToFields = (group: FlagGroup, flags: NotificationPreferences['eventFlags']) =>
  Object.fromEntries(
    Object.entries(mergeEventFlagsDto(flags)).map(([key, on]) => [`${group}.${key}`, on]),
  );

const fieldsToFlags = (group: FlagGroup, fields: NotificationFields) =>
  Object.fromEntries(
    Object.entries(fields)
      .filter(([name]) => name.startsWith(`${group}.`))
      .map(([name, on]) => [name.slice(group.length + 1), on === true]),
  );

const hoursAndMinutes = (time: unknown) => (typeof time === 'string' ? time.slice(0, 5) : '');

const toFields = (stored: NotificationPreferences): NotificationFields => ({
  timezone: stored.timezone || DEFAULT_TIME_ZONE,
  dndStart: hoursAndMinutes(stored.dndStart),
  dndEnd: hoursAndMinutes(stored.dndEnd),
  inApp: stored.channelFlags?.inApp === true,
  email: stored.channelFlags?.email === true,
  fcm: stored.channelFlags?.fcm === true,
  apns: stored.channelFlags?.apns === true,
  criticalAlways: stored.criticalAlways === true,
  soundEnabled: stored.soundEnabled !== false,
  ...flagsToFields('event', stored.eventFlags),
  ...flagsToFields('sound', stored.soundFlags),
});

export const hasPush = (flags: NotificationPreferences['channelFlags']) =>
  Boolean(flags?.fcm || flags?.apns);

const setDevicePush = (on: boolean) =>
  on ? registerMobilePushOnServer() : unregisterMobilePushOnServer();

/** A group of flags is replaced as a whole, so those that the app doesn't know go back too. */
function toBody(fields: NotificationFields, stored: NotificationPreferences) {
  const { inApp, email, fcm, apns, soundEnabled, timezone, criticalAlways } = fields;
  return {
    channelFlags: { ...stored.channelFlags, inApp, email, fcm, apns },
    eventFlags: { ...stored.eventFlags, ...fieldsToFlags('event', fields) },
    soundEnabled,
    soundFlags: { ...stored.soundFlags, ...fieldsToFlags('sound', fields) },
    dndStart: fields.dndStart || null,
    dndEnd: fields.dndEnd || null,
    timezone,
    criticalAlways,
  } satisfies Required<NotificationPreferences>;
}

const PREFERENCES = ['notificationPreferences'] as const;

export function useNotificationSettings() {
  const preferencesQ = useNotificationPreferences();
  const form = useRecordForm({
    record: PREFERENCES,
    query: preferencesQ,
    toFields,
    empty: toFields({}),
  });
  const save = () =>
    form.saveAll(fetchNotificationPreferences, toBody, patchNotificationPreferences);

  const switchPush = async (on: boolean) => {
    await setDevicePush(on);
    form.set({ fcm: on, apns: on });
    await save();
    notifyInfo(on ? 'Push подключён' : 'Push отключён');
  };

  const connectM = useAction(() => switchPush(true), {
    record: PREFERENCES,
    errorText: 'Не удалось подключить push',
  });
  const disconnectM = useAction(() => switchPush(false), {
    record: PREFERENCES,
    errorText: 'Не удалось отключить push',
  });
  const testM = useAction(
    async () => {
      const { sent, failed, skipped } = await sendTestPush({
        message: 'Тест push из настроек уведомлений',
      });
      notifyInfo(`Тест: sent ${sent}, failed ${failed}${skipped ? ` (${skipped})` : ''}`);
    },
    { errorText: 'Не удалось отправить тест' },
  );
  const saveM = useAction(
    async () => {
      const isOn = hasPush(form.getValues());
      if (isOn !== hasPush(preferencesQ.data?.channelFlags)) await setDevicePush(isOn);
      await save();
      notifyInfo('Сохранено');
    },
    { record: PREFERENCES, errorText: 'Не удалось сохранить' },
  );

  return { preferencesQ, form, connectM, disconnectM, testM, saveM };
}

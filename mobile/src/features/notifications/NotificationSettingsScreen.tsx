import Check from 'lucide-react-native/icons/check';
import { Pressable, StyleSheet, View } from 'react-native';
import { useModuleAccess } from '@/access/useModuleAccess';
import { MoneyReadOnlyBanner } from '@/components/access/ReadOnlyBanner';
import { Button } from '@/components/controls/Button';
import { SwitchRow } from '@/components/controls/SwitchRow';
import { MobileTimeField } from '@/components/dateTimeFields';
import { AppText } from '@/components/display/AppText';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { Card } from '@/components/layout/Card';
import { FailedState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/Skeleton';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { isMobilePushSupported } from './mobilePush';
import { NOTIFICATION_EVENT_GROUP_OPTIONS } from './notificationEventFlags';
import { useNotificationSettings } from './useNotificationSettings';

const TIME_ZONES = [
  ['Europe/Moscow', 'Москва'],
  ['Europe/Kaliningrad', 'Калининград'],
  ['Europe/Samara', 'Самара'],
  ['Asia/Yekaterinburg', 'Екатеринбург'],
  ['Asia/Omsk', 'Омск'],
  ['Asia/Krasnoyarsk', 'Красноярск'],
  ['Asia/Irkutsk', 'Иркутск'],
  ['Asia/Yakutsk', 'Якутск'],
  ['Asia/Vladivostok', 'Владивосток'],
  ['Asia/Magadan', 'Магадан'],
  ['Asia/Kamchatka', 'Камчатка'],
] as const;

type Settings = ReturnType<typeof useNotificationSettings>;
type PartProps = { s: Settings; locked: boolean };

/** What the user is told of, how, and when not. */
export function NotificationSettingsScreen() {
  const { colors } = useAppTheme();
  const { isViewer } = useModuleAccess();
  const s = useNotificationSettings();
  const { preferencesQ } = s;
  if (!preferencesQ.data && !preferencesQ.isError) {
    return (
      <View style={styles.page}>
        <SkeletonRows count={8} />
      </View>
    );
  }
  return (
    <View style={styles.screen}>
      <AppScrollView contentContainerStyle={styles.page}>
        <View>
          <AppText kind="pageTitle" accessibilityRole="header">
            Настройки уведомлений
          </AppText>
          <AppText kind="second" tone="textMuted">
            Каналы, типы событий, звук и режим «Не беспокоить». Push на телефон приходит после
            «Подключить push» и разрешения системы.
          </AppText>
        </View>
        {isViewer && <MoneyReadOnlyBanner moduleLabelRu="уведомления" colors={colors} />}
        {preferencesQ.data ? (
          <Form s={s} locked={isViewer} />
        ) : (
          // Nothing is offered to be saved over what could not be read.
          <Card>
            <FailedState busy={preferencesQ.isFetching} onRetry={preferencesQ.refetch} />
          </Card>
        )}
      </AppScrollView>
      {preferencesQ.data && <SaveBar s={s} locked={isViewer} />}
    </View>
  );
}

function Form({ s, locked }: PartProps) {
  return (
    <>
      <Channels s={s} locked={locked} />
      <Card title="Типы уведомлений" style={styles.titled}>
        {NOTIFICATION_EVENT_GROUP_OPTIONS.map(({ key, label }) => (
          <SwitchRow
            key={key}
            title={label}
            value={s.events.values[key] ?? true}
            disabled={locked}
            onChange={(on) => s.events.set({ [key]: on })}
          />
        ))}
      </Card>
      <Sounds s={s} locked={locked} />
      <TimeZones s={s} locked={locked} />
      <QuietHours s={s} locked={locked} />
    </>
  );
}

function Channels({ s, locked }: PartProps) {
  const { values, set } = s.form;
  return (
    <Card style={styles.switches}>
      <SwitchRow
        title="Уведомления в приложении"
        value={values.inApp}
        disabled={locked}
        onChange={(inApp) => set({ inApp })}
      />
      <SwitchRow
        title="Email уведомления"
        value={values.email}
        disabled={locked}
        onChange={(email) => set({ email })}
      />
      <SwitchRow
        title="Push на телефон"
        value={s.hasPush}
        disabled={locked}
        onChange={(on) => set({ fcm: on, apns: on })}
      />
      <SwitchRow
        title="Важные уведомления даже в режиме «Не беспокоить»"
        value={values.criticalAlways}
        disabled={locked}
        onChange={(criticalAlways) => set({ criticalAlways })}
      />
      {isMobilePushSupported() ? (
        <View style={styles.pushButtons}>
          <PushButton title="Подключить push" action={s.connectM} disabled={locked} />
          <PushButton title="Отключить push" action={s.disconnectM} disabled={locked} />
          <PushButton title="Тест push" action={s.testM} disabled={locked} />
        </View>
      ) : (
        <AppText kind="caption" tone="textMuted" style={styles.noPush}>
          Push на устройстве доступен только на физическом iOS/Android.
        </AppText>
      )}
    </Card>
  );
}

type PushButtonProps = { title: string; action: Settings['testM']; disabled: boolean };

const PushButton = ({ title, action, disabled }: PushButtonProps) => (
  <Button
    small
    variant="outline"
    title={title}
    busy={action.isPending}
    disabled={disabled}
    onPress={action.mutate}
  />
);

function Sounds({ s, locked }: PartProps) {
  const { soundEnabled } = s.form.values;
  return (
    <Card
      title="Звук колокольчика"
      hint="Настройки сохраняются для web. В приложении звук колокольчика в этом релизе не играет."
      style={styles.titled}
    >
      <SwitchRow
        title="Звук при новых непрочитанных"
        value={soundEnabled}
        disabled={locked}
        onChange={(on) => s.form.set({ soundEnabled: on })}
      />
      {NOTIFICATION_EVENT_GROUP_OPTIONS.map(({ key, label }) => (
        <SwitchRow
          key={key}
          title={`Звук: ${label}`}
          value={s.sounds.values[key] ?? true}
          disabled={locked || !soundEnabled}
          onChange={(on) => s.sounds.set({ [key]: on })}
        />
      ))}
    </Card>
  );
}

function TimeZones({ s, locked }: PartProps) {
  const { colors } = useAppTheme();
  return (
    <Card title="Часовой пояс" style={styles.titled}>
      <View accessibilityRole="radiogroup">
        {TIME_ZONES.map(([zone, city]) => {
          const isChosen = zone === s.form.values.timezone;
          return (
            <Pressable
              key={zone}
              accessibilityRole="radio"
              aria-checked={isChosen}
              disabled={locked}
              onPress={() => s.form.set({ timezone: zone })}
              style={({ pressed }) => [
                styles.zone,
                pressed && { backgroundColor: colors.accentSofter },
              ]}
            >
              <AppText
                kind="second"
                tone={isChosen ? 'brand600' : 'text'}
                style={[styles.city, isChosen && styles.chosen]}
              >
                {city}
              </AppText>
              {isChosen && <Check size={18} color={colors.brand600} strokeWidth={2} />}
            </Pressable>
          );
        })}
      </View>
    </Card>
  );
}

function QuietHours({ s, locked }: PartProps) {
  const { dndStart, dndEnd } = s.form.values;
  return (
    <Card title="Не беспокоить (ЧЧ:ММ)">
      <View style={styles.times}>
        <View style={styles.time}>
          <MobileTimeField
            label="Начало интервала"
            placeholder="09:00"
            value={dndStart}
            disabled={locked}
            onChange={(time) => s.form.set({ dndStart: time })}
          />
        </View>
        <View style={styles.time}>
          <MobileTimeField
            label="Конец интервала"
            placeholder="20:00"
            value={dndEnd}
            disabled={locked}
            onChange={(time) => s.form.set({ dndEnd: time })}
          />
        </View>
      </View>
    </Card>
  );
}

/** Always in sight: the page is long, and a switch alone saves nothing. */
function SaveBar({ s, locked }: PartProps) {
  const { colors } = useAppTheme();
  return (
    <View style={[styles.bar, { borderColor: colors.border }]}>
      <Button
        main
        variant={s.isChanged ? 'primary' : 'outline'}
        title={s.saveM.isPending ? 'Сохранение…' : 'Сохранить'}
        busy={s.saveM.isPending}
        disabled={locked}
        onPress={s.saveM.mutate}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { padding: space.l, gap: space.m },
  // The assistant's button stands at its right end, on the same line.
  bar: {
    borderTopWidth: 1,
    paddingLeft: space.l,
    paddingRight: 84,
    paddingTop: space.m,
    paddingBottom: 18,
  },
  switches: { gap: 0, paddingVertical: space.s },
  titled: { gap: 0, paddingBottom: space.s },
  pushButtons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s, paddingTop: space.s },
  noPush: { paddingVertical: space.xs },
  zone: { minHeight: control.small, flexDirection: 'row', alignItems: 'center' },
  city: { flex: 1 },
  chosen: { fontWeight: '600' },
  times: { flexDirection: 'row', gap: space.m },
  time: { flex: 1 },
});

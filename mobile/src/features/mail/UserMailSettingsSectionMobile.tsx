import { useQuery } from '@tanstack/react-query';
import Inbox from 'lucide-react-native/icons/inbox';
import Send from 'lucide-react-native/icons/send';
import { StyleSheet, View } from 'react-native';
import {
  getUserMailSettings,
  patchUserMailSettings,
  sendUserMailTestInbound,
  sendUserMailTestOutbound,
  type UserMailSettings,
  type UserMailSettingsPatch,
} from '@/api/userMailSettingsApi';
import { Button } from '@/components/controls/Button';
import { FormSecret, FormSwitch, FormText } from '@/components/fields/FormFields';
import { SideBySide } from '@/components/layout/SideBySide';
import { FailedState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/SkeletonRows';
import { useAskOnClose } from '@/data/leaveForm';
import { useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { space } from '@/theme/scale';
import { EMAIL_INPUT } from './emailInput';
import { mailKeys, userMailSettingsQuery } from './mailQueries';
import { UnsavedNotice } from './UnsavedNotice';
import { UserMailStatus } from './UserMailStatus';
import { useMailSettingsAction } from './useMailSettingsAction';
import { useTypedPassword } from './useTypedPassword';

const toFields = (settings: Partial<UserMailSettings>) => ({
  email: settings.email ?? '',
  password: '',
  displayName: settings.displayName ?? '',
  signatureHtml: settings.signatureHtml ?? '',
  isConnected: settings.isConnected === true,
});

const toPatch = (fields: ReturnType<typeof toFields>): UserMailSettingsPatch => ({
  email: fields.email.trim(),
  password: fields.password.trim() || undefined,
  displayName: fields.displayName.trim() || null,
  signatureHtml: fields.signatureHtml || null,
  isConnected: fields.isConnected,
});

/** The same user may be changing them on another device. */
const REFUSALS = {
  email: 'адрес ящика',
  displayName: 'отображаемое имя',
  signatureHtml: 'подпись',
};

/** The user's own mailbox. The host gives it a frame and a title. */
export function UserMailSettingsSectionMobile() {
  const settingsQ = useQuery(userMailSettingsQuery);
  const record = ['mailbox'] as const;
  const form = useRecordForm({
    record,
    query: settingsQ,
    toFields,
    empty: toFields({}),
    secrets: ['password'],
    keptAs: 'my-mailbox',
    refusals: REFUSALS,
  });
  useAskOnClose('my-mailbox', form);
  const checkPassword = useTypedPassword(form, 'password', ['email']);

  const saveM = useMailSettingsAction(
    async () => {
      const toBody = (fields: ReturnType<typeof toFields>) => {
        checkPassword(fields);
        return toPatch(fields);
      };
      await form.saveAll(getUserMailSettings, toBody, patchUserMailSettings);
      return 'Настройки ящика сохранены';
    },
    { record },
  );
  const smtpTestM = useMailSettingsAction(async () => {
    const { fromEmail, sentTo } = await sendUserMailTestOutbound();
    void refresh(mailKeys.userSettings);
    return `Тестовое письмо отправлено с ${fromEmail} на ${sentTo}`;
  });
  const imapTestM = useMailSettingsAction(async () => {
    const { message } = await sendUserMailTestInbound();
    void refresh(mailKeys.userSettings);
    return message;
  });

  const settings = settingsQ.data;
  if (!settings) {
    return settingsQ.isPending ? <SkeletonRows /> : <FailedState onRetry={settingsQ.refetch} />;
  }
  return (
    <View style={styles.section}>
      <UserMailStatus settings={settings} />
      <FormText form={form} name="email" placeholder="Email ящика" {...EMAIL_INPUT} />
      <FormSecret
        form={form}
        name="password"
        placeholder={settings.hasPassword ? 'Пароль (оставьте пустым)' : 'Пароль ящика'}
      />
      <FormText form={form} name="displayName" placeholder="Отображаемое имя (From)" />
      <FormText form={form} name="signatureHtml" placeholder="Подпись (HTML)" multiline />
      <FormSwitch form={form} name="isConnected" title="Ящик подключён и готов к отправке" />
      <Button
        wide
        title={saveM.isPending ? 'Сохранение…' : 'Сохранить'}
        busy={saveM.isPending}
        onPress={() => saveM.mutate()}
      />
      <SideBySide>
        <Button
          wide
          small
          variant="outline"
          icon={Send}
          title={smtpTestM.isPending ? 'Отправка…' : 'Тест SMTP'}
          busy={smtpTestM.isPending}
          // It would test the former settings, and seem to prove the new ones.
          disabled={saveM.isPending || !settings.sendReady}
          onPress={() => smtpTestM.mutate()}
        />
        <Button
          wide
          small
          variant="outline"
          icon={Inbox}
          title={imapTestM.isPending ? 'Проверка…' : 'Тест IMAP'}
          busy={imapTestM.isPending}
          disabled={saveM.isPending || !settings.receiveReady || !settings.imapHost}
          onPress={() => imapTestM.mutate()}
        />
      </SideBySide>
      <UnsavedNotice form={form} />
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: space.m } });

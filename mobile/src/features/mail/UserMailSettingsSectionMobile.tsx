import { useQuery } from '@tanstack/react-query';
import Inbox from 'lucide-react-native/icons/inbox';
import Send from 'lucide-react-native/icons/send';
import { StyleSheet, View } from 'react-native';
import {
  patchUserMailSettings,
  sendUserMailTestInbound,
  sendUserMailTestOutbound,
  type UserMailSettings,
} from '@/api/userMailSettingsApi';
import { Button } from '@/components/controls/Button';
import { FormSecret, FormSwitch, FormText } from '@/components/fields/FormFields';
import { SideBySide } from '@/components/layout/SideBySide';
import { FailedState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/SkeletonRows';
import { useRecordForm } from '@/data/useRecordForm';
import { cacheChange, refresh } from '@/lib/queryClient';
import { space } from '@/theme/scale';
import { EMAIL_INPUT } from './emailInput';
import { mailKeys, userMailSettingsQuery } from './mailQueries';
import { UserMailStatus } from './UserMailStatus';
import { useMailSettingsAction } from './useMailSettingsAction';

const toFields = (settings: Partial<UserMailSettings>) => ({
  email: settings.email ?? '',
  password: '',
  displayName: settings.displayName ?? '',
  signatureHtml: settings.signatureHtml ?? '',
  isConnected: settings.isConnected === true,
});

/** The user's own mailbox. The host gives it a frame and a title. */
export function UserMailSettingsSectionMobile() {
  const settingsQ = useQuery(userMailSettingsQuery);
  const form = useRecordForm({
    query: settingsQ,
    toFields,
    empty: toFields({}),
    keptAs: 'my-mailbox',
  });

  const saveM = useMailSettingsAction(async () => {
    await form.submit(
      async ({ email, password, displayName, signatureHtml, isConnected }) => {
        const shown = {
          email: email.trim(),
          displayName: displayName.trim() || null,
          signatureHtml: signatureHtml || null,
          isConnected,
        };
        await patchUserMailSettings({ ...shown, password: password.trim() || undefined });
        cacheChange<UserMailSettings>(mailKeys.userSettings, shown);
      },
      { clear: ['password'] },
    );
    await refresh(mailKeys.userSettings);
    return 'Настройки ящика сохранены';
  }, 'my-mailbox/save');
  const smtpTestM = useMailSettingsAction(async () => {
    const { fromEmail, sentTo } = await sendUserMailTestOutbound();
    await refresh(mailKeys.userSettings);
    return `Тестовое письмо отправлено с ${fromEmail} на ${sentTo}`;
  });
  const imapTestM = useMailSettingsAction(async () => {
    const { message } = await sendUserMailTestInbound();
    await refresh(mailKeys.userSettings);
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
          disabled={!settings.sendReady}
          onPress={() => smtpTestM.mutate()}
        />
        <Button
          wide
          small
          variant="outline"
          icon={Inbox}
          title={imapTestM.isPending ? 'Проверка…' : 'Тест IMAP'}
          busy={imapTestM.isPending}
          disabled={!settings.receiveReady || !settings.imapHost}
          onPress={() => imapTestM.mutate()}
        />
      </SideBySide>
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: space.m } });

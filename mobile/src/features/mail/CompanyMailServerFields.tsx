import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { FormChips, FormSecret, FormSwitch, FormText } from '@/components/fields/FormFields';
import { CardPart } from '@/components/layout/CardPart';
import type { Form } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import type { CompanyMailFields } from './companyMailForm';
import { EMAIL_INPUT } from './emailInput';
import { MAIL_MODES } from './mailLabels';

type CompanyMailServerFieldsProps = { form: Form<CompanyMailFields>; hasPassword: boolean };

const HOST_INPUT = { keyboardType: 'url', autoCapitalize: 'none', autoCorrect: false } as const;
// A port is typed anew.
const NUMBER_INPUT = { keyboardType: 'number-pad', selectTextOnFocus: true } as const;

export function CompanyMailServerFields({ form, hasPassword }: CompanyMailServerFieldsProps) {
  return (
    <>
      <CardPart title="Режим почты">
        <FormChips form={form} name="mailMode" options={MAIL_MODES} />
      </CardPart>
      <CardPart title="SMTP (исходящие)">
        <HostAndPort
          host={<FormText form={form} name="smtpHost" placeholder="SMTP host" {...HOST_INPUT} />}
          port={<FormText form={form} name="smtpPort" placeholder="Порт" {...NUMBER_INPUT} />}
        />
        <FormSwitch form={form} name="smtpSecure" title="SMTP SSL/TLS" />
        <FormText form={form} name="smtpUser" placeholder="SMTP user" {...EMAIL_INPUT} />
        <FormSecret
          form={form}
          name="smtpPassword"
          placeholder={hasPassword ? 'Пароль (оставьте пустым)' : 'Пароль'}
        />
        <FormText form={form} name="fromEmail" placeholder="From email" {...EMAIL_INPUT} />
        <FormText form={form} name="fromName" placeholder="From name" />
      </CardPart>
      <CardPart title="IMAP (входящие)">
        <AppText kind="caption" tone="textMuted">
          Входящие письма подтягиваются автоматически по этому интервалу, а ручную проверку можно
          запустить кнопкой «Получить» в переписке.
        </AppText>
        <HostAndPort
          host={<FormText form={form} name="imapHost" placeholder="IMAP host" {...HOST_INPUT} />}
          port={<FormText form={form} name="imapPort" placeholder="IMAP порт" {...NUMBER_INPUT} />}
        />
        <FormText
          form={form}
          name="imapPollIntervalSec"
          placeholder="Интервал опроса (сек)"
          {...NUMBER_INPUT}
        />
        <FormSwitch form={form} name="imapSecure" title="IMAP SSL/TLS" />
      </CardPart>
      <CardPart>
        <FormText form={form} name="defaultSignatureHtml" placeholder="Подпись (HTML)" multiline />
      </CardPart>
    </>
  );
}

const HostAndPort = ({ host, port }: { host: ReactNode; port: ReactNode }) => (
  <View style={styles.row}>
    <View style={styles.host}>{host}</View>
    <View style={styles.port}>{port}</View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.s },
  host: { flex: 2 },
  port: { flex: 1 },
});

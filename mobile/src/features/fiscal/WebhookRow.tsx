import Webhook from 'lucide-react-native/icons/webhook';
import { View } from 'react-native';
import type { FiscalWebhookAuditEntry } from '@/api/fiscalApi';
import { IconHeading } from '@/components/display/IconHeading';
import { InfoRow } from '@/components/display/InfoRow';
import { Pill } from '@/components/display/Pill';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';

export function WebhookRow({ item: entry }: { item: FiscalWebhookAuditEntry }) {
  const isVerified = Boolean(entry.verificationResult);
  return (
    <>
      <IconHeading
        icon={Webhook}
        title={formatDateTimeRu(entry.receivedAt)}
        subtitle={`Провайдер: ${entry.provider}`}
      />
      <View>
        <InfoRow label="Ref:" value={entry.providerCompanyRef} />
        <InfoRow
          label="Результат:"
          value={<Pill text={isVerified ? 'ok' : 'fail'} tone={isVerified ? 'good' : 'bad'} />}
        />
        <InfoRow label="Причина:" value={entry.reasonCode} />
      </View>
    </>
  );
}

import Receipt from 'lucide-react-native/icons/receipt-russian-ruble';
import { StyleSheet, View } from 'react-native';
import type { FiscalReceipt } from '@/api/fiscalApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { IconHeading } from '@/components/display/IconHeading';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { useMobileShellNavigateToModule } from '@/navigation/useMobileShellNavigateToModule';
import { space } from '@/theme/scale';

export function ReceiptRow({ item: receipt }: { item: FiscalReceipt }) {
  const openModule = useMobileShellNavigateToModule();
  return (
    <>
      <IconHeading
        icon={Receipt}
        title={[receipt.amount ?? '—', receipt.currency].join(' ').trim()}
        subtitle={`${formatDateTimeRu(receipt.receivedAt)} · ${receipt.provider}`}
      />
      <View style={styles.foot}>
        <View style={styles.facts}>
          <AppText kind="second" tone="textSecondary">{`Статус: ${receipt.status}`}</AppText>
          <AppText kind="second" tone="textSecondary">
            {`Чек: ${receipt.receiptNumber || receipt.fiscalDocumentNumber || '—'}`}
          </AppText>
        </View>
        {receipt.operationId ? (
          <View style={styles.link}>
            <Button
              variant="quiet"
              title="Открыть в «Деньги»"
              onPress={() => openModule('money')}
            />
          </View>
        ) : (
          <Hint>Операция: —</Hint>
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  foot: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  facts: { flex: 1 },
  link: { marginRight: -space.s },
});

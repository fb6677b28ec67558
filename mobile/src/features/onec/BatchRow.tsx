import type { OnecBatch } from '@/api/onecApi';
import { AppText } from '@/components/display/AppText';
import { InfoRow } from '@/components/display/InfoRow';
import { Pill } from '@/components/display/Pill';
import { onecBatchStatusLabel } from './onecStatusLabels';

const TONES = { uploaded: 'neutral', parsed: 'accent', applied: 'good', failed: 'bad' } as const;

export function BatchRow({
  item: { status, sourceName, encoding, summaryJson },
}: {
  item: OnecBatch;
}) {
  return (
    <>
      <InfoRow
        label="Статус:"
        value={<Pill text={onecBatchStatusLabel(status)} tone={TONES[status]} />}
      />
      <InfoRow strong label="Источник:" value={sourceName} />
      <InfoRow label="Кодировка:" value={encoding} />
      <AppText kind="second" tone="textSecondary">
        {`Товаров: ${summaryJson?.products ?? 0} • Офферов: ${summaryJson?.offers ?? 0}`}
      </AppText>
    </>
  );
}

import Phone from 'lucide-react-native/icons/phone';
import type { AvailableTelephonyNumber } from '@/api/commApi';
import { Button } from '@/components/controls/Button';
import { ChipRow } from '@/components/controls/Chips';
import { ErrorText } from '@/components/display/ErrorText';
import { Hint } from '@/components/display/Hint';
import { CardPart } from '@/components/layout/CardPart';
import { RefetchFailure } from '@/components/lists/ListState';
import { dotted } from '@/format/dotted';
import { askToConfirm } from '@/toast/systemAlert';
import { IconSummary } from '../IconSummary';
import { InsetBox } from '../InsetBox';
import type { TelephonySettingsState } from './useTelephonySettings';

const RELEASABLE = ['active', 'failed', 'provisioning'];

const numberOption = ({ e164, region }: AvailableTelephonyNumber) => ({
  id: e164,
  label: region ? `${e164} (${region})` : e164,
});

/** The company's phone numbers, and getting another one. */
export function TelephonyLines({ state }: { state: TelephonySettingsState }) {
  const { settingsQ, available, number, pickNumber, provisionM, releaseM } = state;
  const settings = settingsQ.data;
  const lines = settings?.lines ?? [];
  const status = settings?.entitlement?.status;
  const { isFetching, isError, refetch } = available.query;
  return (
    <CardPart title="Корп. номера">
      {settings && lines.length === 0 && <Hint>Номер ещё не подключён.</Hint>}
      {lines.map((line) => (
        <InsetBox key={line.id}>
          <IconSummary
            icon={Phone}
            title={dotted(line.e164, line.status, line.isDefault && 'по умолчанию')}
          />
          <ErrorText text={line.provisionError} />
          {RELEASABLE.includes(line.status) && (
            <Button
              wide
              small
              variant="danger"
              title="Отключить номер"
              busy={releaseM.isRunning(line.id)}
              disabled={releaseM.isPending}
              onPress={() =>
                askToConfirm(`Отключить ${line.e164}?`, undefined, 'Отключить', () =>
                  releaseM.mutate(line.id),
                )
              }
            />
          )}
        </InsetBox>
      ))}
      <RefetchFailure query={settingsQ} />

      <Button
        wide
        variant="outline"
        title={isFetching ? 'Загрузка…' : 'Доступные номера'}
        busy={isFetching}
        onPress={() => void refetch()}
      />
      <Button
        wide
        title={provisionM.isPending ? 'Подключение…' : 'Подключить номер'}
        disabled={status === 'disabled' || status === 'suspended'}
        action={provisionM}
      />
      {isError && <ErrorText text="Не удалось загрузить доступные номера" />}
      {available.items.length > 0 && (
        <ChipRow
          scroll
          options={[{ id: '', label: 'Автовыбор' }, ...available.items.map(numberOption)]}
          value={number}
          onChange={pickNumber}
        />
      )}
    </CardPart>
  );
}

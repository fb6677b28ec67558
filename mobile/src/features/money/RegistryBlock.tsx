import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import Printer from 'lucide-react-native/icons/printer';
import { StyleSheet, View } from 'react-native';
import { ActionRow } from '@/components/controls/ActionRow';
import { Chip, ChipRow } from '@/components/controls/Chips';
import { useRoomForIcons } from '@/components/controls/useRoomForIcons';
import { Hint } from '@/components/display/Hint';
import { labelOptions } from '@/components/fields/namedOptions';
import { space } from '@/theme/scale';
import { NewOperationForm, type NewOperationProps } from './operations/NewOperationForm';
import { PeriodFields } from './PeriodFields';
import type { MoneyExports } from './state/useMoneyExports';
import type { MoneyPeriod } from './state/useMoneyFilters';
import type { MoneyOperations } from './state/useMoneyOperations';

const SCOPES = labelOptions({ all: 'Все счета', cash: 'Касса', bank: 'Банк' });

type BlockProps = { s: MoneyPeriod & MoneyOperations & MoneyExports & NewOperationProps['s'] };

/** The registry above its journal, whose operations are rows of the page's list. */
export function RegistryBlock({ s }: BlockProps) {
  const hasIcons = useRoomForIcons();
  return (
    <View style={styles.block}>
      <ChipRow
        options={SCOPES}
        value={s.operationsAccountScope}
        onChange={s.setOperationsAccountScope}
      />
      <ActionRow>
        <Chip
          icon={hasIcons ? Printer : undefined}
          title={s.registryExportM.isPending ? '…' : 'Печать / PDF'}
          disabled={s.registryExportM.isPending}
          onPress={() => s.registryExportM.mutate('pdf')}
        />
        <Chip
          icon={hasIcons ? FileSpreadsheet : undefined}
          title="Таблица Excel"
          disabled={s.registryExportM.isPending}
          onPress={() => s.registryExportM.mutate('xlsx')}
        />
        <Chip
          title="Период"
          selected={s.registryShowDateFields}
          onPress={() => s.setRegistryShowDateFields((shown) => !shown)}
        />
      </ActionRow>
      {s.operationsAccountScope !== 'all' && (
        <Hint>В печать и в таблицу попадут операции по всем счетам.</Hint>
      )}
      {s.registryShowDateFields && <PeriodFields s={s} />}
      <NewOperationForm s={s} />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: space.m },
});

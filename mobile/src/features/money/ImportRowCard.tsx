import { StyleSheet, View } from 'react-native';
import type { MoneyItem } from '../../api/money/items';
import type { OperationType } from '../../api/money/operations';
import { AppText } from '../../components/AppText';
import { Button } from '../../components/Button';
import { Card } from '../../components/Card';
import { Field } from '../../components/Field';
import { SelectField } from '../../components/SelectField';
import { SwitchRow } from '../../components/SwitchRow';
import type { PickerOption } from '../../components/TasksPickerModal';
import { formatMoneyNumber } from '../../format/formatMoneyNumber';
import { formatDateRu } from '../../format/moneyUtils';
import { space, tabular } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { formatImportPreviewDescription, type ImportRow, NEW_ITEM } from './bankImportRows';
import { incomeColor } from './incomeColor';
import { useMoneyRecord } from './MoneyRecords';
import { operationRow } from './operationRow';
import { OPERATION_TYPES } from './operationTypes';
import type { MoneyScreenState } from './useMoneyScreenState';

/** What all rows have in common; it keeps its identity while a name is typed into one of them. */
export type ImportChoices = Pick<
  MoneyScreenState,
  | 'toggleImportRow'
  | 'updateImportRowOperationType'
  | 'setImportRowItem'
  | 'setImportRowCounterparty'
  | 'importNewItemForRowIndex'
> & {
  items: Record<OperationType, readonly MoneyItem[]>;
  itemOptions: Record<OperationType, PickerOption[]>;
  counterpartyOptions: PickerOption[];
};

export const NO_ITEM = '— выберите статью —';
const NEW_ITEM_LABEL = '+ Новая статья…';

export const itemOptionsOf = (items: readonly MoneyItem[]): PickerOption[] => [
  { id: '', label: NO_ITEM },
  ...items.map(({ id, name }) => ({ id, label: name })),
  { id: NEW_ITEM, label: NEW_ITEM_LABEL, accent: true },
];

export type ImportRowCardProps = { row: ImportRow; index: number; choices: ImportChoices };

/** One line of the statement, and how it will be booked. */
export function ImportRowCard({ row, index, choices }: ImportRowCardProps) {
  const { isDark } = useAppTheme();
  const { line, type, isSelected } = row;
  return (
    <Card style={styles.card}>
      <SwitchRow
        title={line.error ? 'Строка с ошибкой — не импортируется' : 'Включить в импорт'}
        value={isSelected}
        disabled={Boolean(line.error)}
        onChange={() => choices.toggleImportRow(index)}
      />
      <View style={operationRow.line}>
        <AppText kind="second" tone="textMuted" style={tabular}>
          {formatDateRu(line.operationDate)}
        </AppText>
        <AppText
          kind="cardTitle"
          style={[tabular, styles.amount, type === 'income' && { color: incomeColor(isDark) }]}
        >
          {formatMoneyNumber(line.amount)}
        </AppText>
      </View>
      <AppText kind="second" tone="textSecondary">
        {`Описание: ${formatImportPreviewDescription(line.description)}`}
      </AppText>
      {line.error ? (
        <AppText kind="second" tone="dangerText">{`Ошибка: ${line.error}`}</AppText>
      ) : (
        <Booking row={row} index={index} choices={choices} />
      )}
    </Card>
  );
}

function Booking({ row, index, choices }: ImportRowCardProps) {
  const { type, itemId, counterpartyId, isSelected } = row;
  const item = choices.items[type].find(({ id }) => id === itemId);
  const itemText = itemId === NEW_ITEM ? NEW_ITEM_LABEL : itemId ? (item?.name ?? '—') : NO_ITEM;
  return (
    <>
      <View style={styles.pair}>
        <View style={styles.type}>
          <SelectField
            caption="Тип операции"
            value={type}
            options={OPERATION_TYPES}
            onSelect={(id) =>
              choices.updateImportRowOperationType(index, id === 'income' ? 'income' : 'expense')
            }
          />
        </View>
        <View style={styles.item}>
          <SelectField
            caption="Статья"
            value={itemId}
            display={itemText}
            error={isSelected && !itemId}
            options={choices.itemOptions[type]}
            onSelect={(id) => choices.setImportRowItem(index, id)}
          />
        </View>
      </View>
      {choices.importNewItemForRowIndex === index && <NewItem type={type} index={index} />}
      <SelectField
        caption="Контрагент (опционально)"
        title="Контрагент"
        value={counterpartyId}
        options={choices.counterpartyOptions}
        onSelect={(id) => choices.setImportRowCounterparty(index, id)}
      />
    </>
  );
}

/** An article for a line that fits none. */
function NewItem({ type, index }: { type: OperationType; index: number }) {
  const { importNewItemNameInline: name, ...s } = useMoneyRecord();
  return (
    <View style={styles.pair}>
      <View style={operationRow.grow}>
        <Field
          autoFocus
          placeholder="Название статьи"
          value={name}
          onChangeText={s.setImportNewItemNameInline}
        />
      </View>
      <Button
        title="Создать"
        busy={s.importCreateItemM.isPending}
        disabled={!name.trim()}
        onPress={() => s.importCreateItemM.mutate({ name, type, rowIndex: index })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.s, marginBottom: space.m, paddingTop: space.s },
  amount: { flexGrow: 1, fontWeight: '700', textAlign: 'right' },
  pair: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  type: { flex: 2 },
  item: { flex: 3 },
});

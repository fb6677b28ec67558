import { StyleSheet, View } from 'react-native';
import { Button } from '../../components/Button';
import { MobileDateField } from '../../components/dateTimeFields';
import { Field } from '../../components/Field';
import { SelectField } from '../../components/SelectField';
import type { PickerOption } from '../../components/TasksPickerModal';
import { formatMoneyInput } from '../../format/moneyInput';
import { prettyType } from '../../format/moneyUtils';
import { space } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { useMoneyRecord } from './MoneyRecords';
import { NONE, namedOptions } from './namedOptions';
import type { OperationEditForm as Form } from './useOperationEditing';

type ManagerForm = Extract<Form, { mode: 'manager' }>;

/** Corrects the operation in whose card it stands. */
export function OperationEditForm() {
  const { colors } = useAppTheme();
  const { editOp, setEditOp, updateOpM } = useMoneyRecord();
  if (!editOp) return null;
  const change = (patch: Partial<Pick<Form, 'amount' | 'operationDate' | 'comment'>>) =>
    setEditOp((form) => form && { ...form, ...patch });
  return (
    <View style={styles.form}>
      <Field
        placeholder="Сумма"
        keyboardType="decimal-pad"
        value={editOp.amount}
        onChangeText={(text) => change({ amount: formatMoneyInput(text) })}
      />
      <MobileDateField
        placeholder="Дата операции"
        colors={colors}
        value={editOp.operationDate.slice(0, 10)}
        disabled={updateOpM.isPending}
        onChange={(operationDate) => change({ operationDate })}
      />
      <Field
        placeholder="Комментарий"
        value={editOp.comment}
        onChangeText={(comment) => change({ comment })}
      />
      {editOp.mode === 'manager' && <ManagerFields form={editOp} />}
      <View style={styles.buttons}>
        <Button
          small
          title="Сохранить"
          busy={updateOpM.isPending}
          onPress={() => updateOpM.mutate(editOp)}
        />
        <Button small variant="quiet" title="Отмена" onPress={() => setEditOp(null)} />
      </View>
    </View>
  );
}

function ManagerFields({ form }: { form: ManagerForm }) {
  const s = useMoneyRecord();
  const change = (patch: Partial<ManagerForm>) =>
    s.setEditOp((now) => (now?.mode === 'manager' ? { ...now, ...patch } : now));

  const ownerOf = (legalEntityId: string | null | undefined) =>
    legalEntityId ? (s.legalEntityNameById.get(legalEntityId) ?? '—') : 'без привязки к юрлицу';
  const accounts: PickerOption[] = s.editAccountsList.map(({ id, name, type, legalEntityId }) => ({
    id,
    label: `${name} (${prettyType(type)}) — ${ownerOf(legalEntityId)}`,
  }));
  const named = (records: readonly { id: string; name: string }[], id: string) =>
    records.find((record) => record.id === id)?.name ?? '—';
  return (
    <>
      <SelectField
        caption="Статья"
        value={form.itemId}
        display={named(form.opType === 'income' ? s.incomeItems : s.expenseItems, form.itemId)}
        options={namedOptions(form.opType === 'income' ? s.incomeItems : s.expenseItems)}
        onSelect={(itemId) => change({ itemId })}
      />
      <SelectField
        caption="Счёт / касса"
        value={form.accountId}
        display={named(s.editAccountsList, form.accountId)}
        options={accounts}
        onSelect={(accountId) => {
          const owner = s.editAccountsList.find(({ id }) => id === accountId)?.legalEntityId;
          change({ accountId, ...(owner && { legalEntityId: owner }) });
        }}
      />
      <SelectField
        caption="Контрагент"
        value={form.counterpartyId}
        display={
          s.counterpartyNameById.get(form.counterpartyId) ??
          named(s.editCounterpartiesList, form.counterpartyId)
        }
        options={[NONE, ...namedOptions(s.editCounterpartiesList)]}
        onSelect={(counterpartyId) => change({ counterpartyId })}
      />
      {s.legalEntities.length > 0 && (
        <SelectField
          caption="Юрлицо"
          value={form.legalEntityId}
          display={s.legalEntityNameById.get(form.legalEntityId) ?? '—'}
          options={[NONE, ...namedOptions(s.legalEntities)]}
          onSelect={(legalEntityId) => change({ legalEntityId })}
        />
      )}
      {s.canReadProjects && (
        <SelectField
          caption="Проект"
          value={form.projectId}
          display={named(s.projectsForMoneyList, form.projectId)}
          options={[NONE, ...namedOptions(s.projectsForMoneyList)]}
          onSelect={(projectId) => change({ projectId })}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.s, marginTop: space.s },
  buttons: { flexDirection: 'row', gap: space.s },
});

import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { DraftDate, DraftField, DraftMoney, DraftSelect } from '@/components/fields/DraftFields';
import { NONE, namedOptions } from '@/components/fields/namedOptions';
import type { PickerOption } from '@/components/fields/TasksPickerModal';
import { useCounterparties } from '@/data/directories';
import { useList } from '@/data/useList';
import { prettyType } from '@/format/moneyUtils';
import { useDraft } from '@/lib/drafts';
import { space } from '@/theme/scale';
import { moneyQueries } from '../moneyQueries';
import type { OperationCorrection } from '../state/useOperationEditing';
import type { MoneyScreenState } from '../useMoneyScreenState';

type Editing = NonNullable<MoneyScreenState['editOp']>;

type OperationEditFormProps = { s: MoneyScreenState; editing: Editing };

/** Corrects the operation in whose card it stands. */
export function OperationEditForm({ s, editing }: OperationEditFormProps) {
  const { form, isManager } = editing;
  const { updateOpM } = s;
  return (
    <View style={styles.form}>
      <DraftMoney drafts={form} name="amount" placeholder="Сумма" />
      <DraftDate
        drafts={form}
        name="operationDate"
        placeholder="Дата операции"
        disabled={updateOpM.isPending}
      />
      <DraftField drafts={form} name="comment" placeholder="Комментарий" />
      {isManager && <ManagerFields s={s} editing={editing} />}
      <View style={styles.buttons}>
        <Button
          small
          title="Сохранить"
          busy={updateOpM.isPending}
          onPress={() => updateOpM.mutate()}
        />
        <Button small variant="quiet" title="Отмена" onPress={s.stopEditing} />
      </View>
    </View>
  );
}

function ManagerFields({ s, editing: { form, type } }: OperationEditFormProps) {
  const accountId = useDraft(form, 'accountId');
  const counterpartyId = useDraft(form, 'counterpartyId');
  const legalEntityId = useDraft(form, 'legalEntityId');
  // Of all legal entities, whatever the page is filtered by.
  const { items: accounts } = useList(moneyQueries.accounts(''));
  const counterparties = useCounterparties(true, { legalEntityId, includeUnbound: false });
  /** The stored counterparty is kept. One picked from the former legal entity's list is not. */
  const setLegalEntity = (id: string) => {
    if (id === legalEntityId) return;
    const isStored = counterpartyId === form.getInitialState().counterpartyId;
    form.setState({ legalEntityId: id, counterpartyId: isStored ? counterpartyId : '' });
  };
  const ownerOf = (id: string | null | undefined) =>
    id ? (s.legalEntityNameById.get(id) ?? '—') : 'без привязки к юрлицу';
  return (
    <>
      <Choice
        form={form}
        name="itemId"
        caption="Статья"
        options={namedOptions(type === 'income' ? s.incomeItems : s.expenseItems)}
      />
      <Choice
        form={form}
        name="accountId"
        caption="Счёт / касса"
        options={accounts.map((account) => ({
          id: account.id,
          label: `${account.name} (${prettyType(account.type)}) — ${ownerOf(account.legalEntityId)}`,
        }))}
        display={
          accounts.find(({ id }) => id === accountId)?.name ?? s.accountNameById.get(accountId)
        }
        onSelect={(id) => {
          const owner = accounts.find((account) => account.id === id)?.legalEntityId;
          form.setState({ accountId: id });
          if (owner) setLegalEntity(owner);
        }}
      />
      <Choice
        form={form}
        name="counterpartyId"
        caption="Контрагент"
        options={[NONE, ...namedOptions(counterparties.items)]}
        display={s.counterpartyNameById.get(counterpartyId)}
      />
      {s.legalEntities.length > 0 && (
        <Choice
          form={form}
          name="legalEntityId"
          caption="Юрлицо"
          options={[NONE, ...namedOptions(s.legalEntities)]}
          onSelect={setLegalEntity}
        />
      )}
      {s.canReadProjects && (
        <Choice
          form={form}
          name="projectId"
          caption="Проект"
          options={[NONE, ...namedOptions(s.projectsForMoneyList)]}
        />
      )}
    </>
  );
}

type ChoiceProps = {
  form: Editing['form'];
  name: Exclude<keyof OperationCorrection, 'amount' | 'operationDate' | 'comment'>;
  caption: string;
  options: PickerOption[];
  /** Where the option says more than the name, or may not be there yet. */
  display?: string;
  onSelect?: (id: string) => void;
};

/** Shows "—" for what is not chosen, or can't be named. */
function Choice({ form, display, ...field }: ChoiceProps) {
  const id = useDraft(form, field.name);
  const chosen = field.options.find((option) => option.id === id)?.label;
  return <DraftSelect {...field} drafts={form} display={display ?? chosen ?? '—'} />;
}

const styles = StyleSheet.create({
  form: { gap: space.s, marginTop: space.s },
  buttons: { flexDirection: 'row', gap: space.s },
});

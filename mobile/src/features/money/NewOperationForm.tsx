import { AppText } from '../../components/AppText';
import { Button } from '../../components/Button';
import { Card } from '../../components/Card';
import { MobileDateField } from '../../components/dateTimeFields';
import { Field } from '../../components/Field';
import { Segmented } from '../../components/Segmented';
import { SelectField } from '../../components/SelectField';
import { formatMoneyInput } from '../../format/moneyInput';
import { prettyType } from '../../format/moneyUtils';
import { useAppTheme } from '../../theme/ThemeProvider';
import { NONE, namedOptions } from './namedOptions';
import { OPERATION_TYPES } from './operationTypes';
import type { MoneyScreenState } from './useMoneyScreenState';
import { NEW_COUNTERPARTY } from './useOperationForm';

export function NewOperationForm({ s }: { s: MoneyScreenState }) {
  const { colors } = useAppTheme();
  const account = s.accountsList.find(({ id }) => id === s.opAccountId);
  const isNewParty = s.opCounterpartyId === NEW_COUNTERPARTY;
  const canCreate =
    s.canWriteFinance &&
    s.hasLegalEntityForCreate &&
    s.opAccountId !== '' &&
    s.opItemId !== '' &&
    s.canCreateOp;
  return (
    <Card title="Новая операция">
      <Segmented options={OPERATION_TYPES} value={s.opType} onChange={s.setOpType} />
      <Field
        large
        placeholder="Сумма"
        keyboardType="decimal-pad"
        value={s.opAmount}
        onChangeText={(text) => s.setOpAmount(formatMoneyInput(text))}
      />
      <SelectField
        caption="Счёт/касса"
        title="Счёт / касса"
        value={s.opAccountId}
        display={account?.name ?? ''}
        options={s.accountsList.map(({ id, name, type }) => ({
          id,
          label: `${name} (${prettyType(type)})`,
        }))}
        onSelect={s.setOpAccountId}
      />
      <SelectField
        caption="Статья"
        value={s.opItemId}
        options={namedOptions(s.itemOptions)}
        onSelect={s.setOpItemId}
      />
      <SelectField
        caption="Контрагент"
        value={s.opCounterpartyId}
        display={s.opCounterpartyId ? undefined : ''}
        options={[
          NONE,
          { id: NEW_COUNTERPARTY, label: '+ Новый контрагент' },
          ...namedOptions(s.counterpartiesList),
        ]}
        onSelect={s.setOpCounterpartyId}
      />
      {isNewParty && (
        <>
          <Field
            placeholder="Название контрагента"
            value={s.newOpCounterpartyName}
            onChangeText={s.setNewOpCounterpartyName}
          />
          <Field
            placeholder="ИНН (опц.)"
            keyboardType="number-pad"
            value={s.newOpCounterpartyInn}
            onChangeText={s.setNewOpCounterpartyInn}
          />
        </>
      )}
      <MobileDateField
        placeholder="Дата операции"
        colors={colors}
        value={s.opDate}
        disabled={!s.canWriteFinance}
        onChange={s.setOpDate}
      />
      {s.canReadProjects && (
        <SelectField
          caption="Проект (опц.)"
          title="Проект"
          value={s.opProjectId}
          display={s.opProjectId ? undefined : ''}
          options={[NONE, ...namedOptions(s.projectsForMoneyList)]}
          onSelect={s.setOpProjectId}
        />
      )}
      <Field placeholder="Комментарий" value={s.opComment} onChangeText={s.setOpComment} />
      <Button
        main
        title="Создать операцию"
        busy={s.createOpM.isPending}
        disabled={!canCreate || (isNewParty && s.newOpCounterpartyName.trim() === '')}
        onPress={() => s.createOpM.mutate()}
      />
      {s.canWriteFinance && !s.hasLegalEntityForCreate && (
        <AppText kind="second" tone="textMuted">
          {s.isOwnerOrAdmin
            ? 'Чтобы записать операцию, выберите юрлицо в фильтре страницы.'
            : 'Чтобы записывать операции, нужно юрлицо по умолчанию: его задаёт владелец компании.'}
        </AppText>
      )}
    </Card>
  );
}

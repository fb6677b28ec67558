import { FormChips, FormText } from '@/components/fields/FormFields';
import { CardPart } from '@/components/layout/CardPart';
import { SideBySide } from '@/components/layout/SideBySide';
import type { Form } from '@/data/useRecordForm';
import { prettyType } from '@/format/moneyUtils';
import type { Named } from '../documentOptions';
import { ShortListSelect } from '../ShortListSelect';
import type { Directory } from '../state/useDocumentsContext';
import { COUNTERPARTY_TYPES, type CounterpartyFields } from './counterpartyFields';

const TYPES = COUNTERPARTY_TYPES.map((id) => ({ id, label: prettyType(id) }));

type Props = {
  form: Form<CounterpartyFields>;
  legalEntities: Directory<Named>;
  bankCaption: string;
  contactsCaption: string;
  disabled?: boolean;
};

export function CounterpartyFormFields({
  form,
  legalEntities,
  bankCaption,
  contactsCaption,
  disabled,
}: Props) {
  const field = { form, editable: !disabled };
  return (
    <>
      <FormText {...field} name="name" placeholder="Название" />
      <FormChips form={form} name="type" options={TYPES} disabled={disabled} />
      <FormText {...field} name="inn" placeholder="ИНН" />
      <FormText {...field} name="legalAddress" multiline placeholder="Юридический адрес" />
      <FormText {...field} name="factAddress" multiline placeholder="Фактический адрес" />

      <CardPart title={bankCaption}>
        <FormText {...field} name="kpp" placeholder="КПП" />
        <FormText {...field} name="ogrn" placeholder="ОГРН" />
        <FormText {...field} name="bankName" placeholder="Банк" />
        <FormText {...field} name="bik" placeholder="БИК" />
        <FormText {...field} name="settlementAccount" placeholder="Расчётный счёт" />
        <FormText {...field} name="correspondentAccount" placeholder="Корр. счёт" />
      </CardPart>

      <CardPart title={contactsCaption}>
        <FormText {...field} name="phone" placeholder="Телефон" />
        <FormText {...field} name="email" autoCapitalize="none" placeholder="Эл. почта" />
        <FormText {...field} name="contactPerson" placeholder="Контактное лицо" />
        <SideBySide>
          <FormText {...field} name="passportSeries" placeholder="Паспорт: серия" />
          <FormText {...field} name="passportNumber" placeholder="Паспорт: номер" />
        </SideBySide>
        <FormText {...field} name="passportIssuedBy" placeholder="Кем выдан" />
        <FormText {...field} name="passportIssuedAt" placeholder="Когда выдан" />
      </CardPart>

      <CardPart>
        <ShortListSelect
          form={form}
          name="legalEntityId"
          caption="Юрлицо"
          list={legalEntities}
          limit={legalEntities.items.length}
          noneLabel="Без юрлица"
          keepsUnlisted
          disabled={disabled}
        />
      </CardPart>
    </>
  );
}

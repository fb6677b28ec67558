import { Button } from '@/components/controls/Button';
import { ErrorText } from '@/components/display/ErrorText';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { CardPart } from '@/components/layout/CardPart';
import { SideBySide } from '@/components/layout/SideBySide';
import { useFormSelector } from '@/data/useRecordForm';
import type { LegalEntityFields } from './legalEntityForm';
import type { LegalEntityEditor } from './useLegalEntityEditor';

export function LegalEntityFormCard({ state }: { state: LegalEntityEditor }) {
  const { form, editing, resetLegalForm, saveM } = state;
  const hasName = useFormSelector(form, ({ name }) => name.trim() !== '');
  const numberField = (name: keyof LegalEntityFields, placeholder: string) => (
    <FormText form={form} name={name} placeholder={placeholder} keyboardType="number-pad" />
  );
  return (
    <Card title={editing ? editing.name : 'Новое юрлицо'}>
      <FormText form={form} name="name" placeholder="Полное наименование" />
      <SideBySide>
        {numberField('inn', 'ИНН')}
        {numberField('kpp', 'КПП')}
      </SideBySide>
      {numberField('ogrn', 'ОГРН')}
      <FormText form={form} name="legalAddress" placeholder="Юридический адрес" multiline />
      <FormText form={form} name="factAddress" placeholder="Фактический адрес" multiline />
      <FormText form={form} name="authorizedPerson" placeholder="ФИО генерального директора" />
      <FormText form={form} name="authorityBasis" placeholder="Основание полномочий (Устав)" />
      <CardPart title="Банк">
        <FormText form={form} name="bankName" placeholder="Банк" />
        {numberField('bik', 'БИК')}
        {numberField('settlementAccount', 'Р/с')}
        {numberField('correspondentAccount', 'К/с')}
      </CardPart>
      <Button
        main
        title={editing ? 'Сохранить' : 'Создать юрлицо'}
        disabled={!hasName}
        action={saveM}
      />
      {editing && <Button wide variant="outline" title="Отмена" onPress={resetLegalForm} />}
      <ErrorText text={saveM.error} />
    </Card>
  );
}

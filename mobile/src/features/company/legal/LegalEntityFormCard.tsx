import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { ErrorText } from '@/components/display/ErrorText';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { CardPart } from '@/components/layout/CardPart';
import { useFormSelector } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import type { LegalEntityFields } from './legalEntityForm';
import type { LegalEntityEditor } from './useLegalEntityEditor';

export function LegalEntityFormCard({ state }: { state: LegalEntityEditor }) {
  const { form, editing, resetLegalForm, saveM } = state;
  const hasName = useFormSelector(form, ({ name }) => name.trim() !== '');
  const numberField = (name: keyof LegalEntityFields, placeholder: string, flexBasis: number) => (
    <View style={[styles.cell, { flexBasis }]}>
      <FormText form={form} name={name} placeholder={placeholder} keyboardType="number-pad" />
    </View>
  );
  return (
    <Card title={editing ? editing.name : 'Новое юрлицо'}>
      <FormText form={form} name="name" placeholder="Полное наименование" />
      <View style={styles.row}>
        {numberField('inn', 'ИНН', SHORT)}
        {numberField('kpp', 'КПП', SHORT)}
        {numberField('ogrn', 'ОГРН', LONG)}
      </View>
      <FormText form={form} name="legalAddress" placeholder="Юридический адрес" multiline />
      <FormText form={form} name="factAddress" placeholder="Фактический адрес" multiline />
      <FormText form={form} name="authorizedPerson" placeholder="ФИО генерального директора" />
      <FormText form={form} name="authorityBasis" placeholder="Основание полномочий (Устав)" />
      <CardPart title="Банк">
        <FormText form={form} name="bankName" placeholder="Банк" />
        <View style={styles.row}>
          {numberField('bik', 'БИК', SHORT)}
          {numberField('settlementAccount', 'Р/с', LONG)}
          {numberField('correspondentAccount', 'К/с', LONG)}
        </View>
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

// The widths that twelve and twenty digits need.
const SHORT = 140;
const LONG = 220;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  cell: { flexGrow: 1 },
});

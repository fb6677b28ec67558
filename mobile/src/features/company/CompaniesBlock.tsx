import { roleInCompanyRu } from '@/access/companyLabels';
import { Button } from '@/components/controls/Button';
import { Hint } from '@/components/display/Hint';
import { FormText } from '@/components/fields/FormFields';
import { SelectField } from '@/components/fields/SelectField';
import { Card } from '@/components/layout/Card';
import { leaveSession } from '@/data/leaveForm';
import { useFormSelector } from '@/data/useRecordForm';
import type { CompaniesState } from './useCompanies';

export function CompaniesBlock({ state }: { state: CompaniesState }) {
  const { companies, companiesQ, selectedId, select, switchM, tokenForm, acceptM } = state;
  const hasToken = useFormSelector(tokenForm, ({ token }) => token.trim() !== '');
  return (
    <>
      <Card label="Компании">
        <Hint>Текущая сессия и приглашения</Hint>
        <SelectField
          label="Компания"
          caption="Выберите компанию…"
          value={selectedId ?? ''}
          options={companies.map(({ id, name, roleInCompany }) => ({
            id,
            label: `${name} (${roleInCompanyRu(roleInCompany)})`,
          }))}
          query={companiesQ}
          onSelect={select}
        />
        <Button
          wide
          title={switchM.isPending ? '…' : 'Сделать текущей'}
          busy={switchM.isPending}
          disabled={!selectedId}
          onPress={() => selectedId && leaveSession(() => switchM.mutate(selectedId))}
        />
      </Card>
      <Card>
        <FormText
          form={tokenForm}
          name="token"
          label="Токен приглашения"
          placeholder="Вставьте токен"
          autoCapitalize="none"
          autoCorrect={false}
        />
        <Button
          wide
          variant="outline"
          title="Принять приглашение"
          disabled={!hasToken}
          action={acceptM}
        />
      </Card>
    </>
  );
}

import { roleInCompanyRu } from '@/access/companyLabels';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { PersonRow } from '@/components/display/PersonRow';
import { Card } from '@/components/layout/Card';
import { SectionRows } from '@/components/lists/SectionRows';
import type { AuthProfile } from '@/session/useAuthProfile';

export function ProfileBlock({ profile }: { profile: AuthProfile }) {
  const { user, companies, currentCompanyId } = profile;
  return (
    <>
      <Card label="Профиль">
        <AppText tone="textSecondary">
          Роль в текущей компании:{' '}
          <AppText kind="strong">{roleInCompanyRu(profile.roleInCompany)}</AppText>
        </AppText>
        {user ? (
          <PersonRow
            name={user.name ?? ''}
            subtitle={[user.email, user.phone].filter(Boolean).join('\n')}
          />
        ) : (
          <Hint>Нет данных пользователя</Hint>
        )}
      </Card>
      <Card title="Компании аккаунта">
        {companies.length === 0 && <Hint>Нет компаний</Hint>}
        <SectionRows
          data={companies}
          renderRow={({ id, name, roleInCompany }) => (
            <AppText tone="textSecondary">
              <AppText kind="strong">{name}</AppText> · {roleInCompanyRu(roleInCompany)}
              {id === currentCompanyId && <AppText tone="brand600"> (текущая)</AppText>}
            </AppText>
          )}
        />
      </Card>
    </>
  );
}

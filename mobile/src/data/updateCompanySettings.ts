import type { CompanySettings } from '@/access/companySettings';
import { getCompany, updateCompany } from '@/api/companyApi';
import { queryClient } from '@/lib/queryClient';
import { profileQuery } from '@/session/useAuthProfile';
import { cacheRecord } from './cacheRecord';

/**
 * The only writer of company settings, for actions whose record is `['company', companyId]`. The
 * server replaces the whole object, so each save starts from what the server holds by then.
 */
export async function updateCompanySettings(
  companyId: string,
  change: (settings: CompanySettings) => CompanySettings,
) {
  const company = await getCompany(companyId);
  const settings = change(company.settings ?? {});
  await updateCompany(companyId, { settings });
  cacheRecord(['company', companyId], { settings });
  // The menus follow the profile, which holds the settings of the current company.
  queryClient.setQueryData(
    profileQuery.queryKey,
    (profile) =>
      profile?.currentCompanyId === companyId ? { ...profile, companySettings: settings } : profile,
    { updatedAt: queryClient.getQueryState(profileQuery.queryKey)?.dataUpdatedAt },
  );
  return settings;
}

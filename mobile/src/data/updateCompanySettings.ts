import type { CompanySettings } from '@/access/companySettings';
import { type Company, getCompany, updateCompany } from '@/api/companyApi';
import { createQueue } from '@/lib/createQueue';
import { queryClient } from '@/lib/queryClient';
import { PROFILE_KEY } from '@/session/useAuthProfile';
import { watchSession } from '@/session/watchSession';
import { invalidate } from './invalidate';

const enqueue = createQueue();

/**
 * The only writer of company settings. The server replaces the whole object, so saves run one after
 * another and each starts from what the server holds by then: otherwise they would undo each other.
 * Resolves with the saved settings once the company and the profile have been refetched.
 */
export async function updateCompanySettings(
  companyId: string,
  change: (settings: CompanySettings) => CompanySettings,
) {
  const sessionEnded = watchSession();
  const saved = await enqueue(async () => {
    // A save that waited in line must not be sent with the next user's or company's token.
    if (sessionEnded()) throw new Error('Настройка не сохранена: сеанс завершён');
    const company = await getCompany(companyId);
    const settings = change(company.settings ?? {});
    await updateCompany(companyId, { settings });
    // The saved value shows even if the refetch fails.
    queryClient.setQueryData<Company>(
      ['company', companyId],
      (shown) => shown && { ...shown, settings },
    );
    return settings;
  });
  await invalidate('company', ['company', companyId], ['companies'], PROFILE_KEY);
  return saved;
}

import { useQuery } from '@tanstack/react-query';
import { fetchChronicle, fetchChronicleMe } from '@/api/chronicleApi';
import { useKeptState } from '@/navigation/useKeptState';
import { CONTACT_HISTORY_PREVIEW } from '../crmContactConstants';
import { crmKeys } from '../crmKeys';
import type { CrmRights } from './useCrmRights';

export function useContactHistory(contactId: string, { profile, canReadChronicle }: CrmRights) {
  const [contactHistoryLimit, setContactHistoryLimit] = useKeptState(
    'contact-history',
    () => CONTACT_HISTORY_PREVIEW,
  );
  const seesAll = profile?.isOwnerOrAdmin ?? false;
  const fetchEvents = seesAll ? fetchChronicle : fetchChronicleMe;
  const contactHistoryQ = useQuery({
    queryKey: [...crmKeys.history(contactId), seesAll, contactHistoryLimit],
    queryFn: () =>
      fetchEvents({
        entityType: 'crm_contact',
        entityId: contactId,
        limit: contactHistoryLimit,
        offset: 0,
      }),
    enabled: canReadChronicle,
  });
  return { contactHistoryQ, contactHistoryLimit, setContactHistoryLimit };
}

import { listFiscalReceipts, listFiscalWebhookAudit } from '@/api/fiscalApi';
import { useList } from '@/data/useList';
import { useFiscalConnections } from './useFiscalConnections';

/** Mounted only for a user who may read the module. */
export function useFiscalScreenState() {
  const receipts = useList({
    queryKey: ['fiscal', 'receipts'],
    queryFn: () => listFiscalReceipts(200),
  });
  const audit = useList({
    queryKey: ['fiscal', 'webhook-audit'],
    queryFn: () => listFiscalWebhookAudit(100),
  });
  return {
    ...useFiscalConnections(),
    receipts: receipts.items,
    receiptsQ: receipts.query,
    audit: audit.items,
    auditQ: audit.query,
  };
}

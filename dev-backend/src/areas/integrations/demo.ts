import type { Demo } from '../../core/demoCompany';
import { notify } from '../../core/notices';
import { known } from '../../core/store';
import { daysFromNow } from '../../core/time';
import { items } from '../money/records';
import { BANK_DRAFT, bankConnections } from './banks';
import { moyskladConnections } from './moysklad';
import { rules } from './rules';
import { addSyncRun } from './runs';

const RULES = [
  ['аренда (офиса|помещения)', 'regex', 'Аренда офиса', 20],
  ['оплата по договору', 'contains', 'Оплата по договору', 10],
  ['комиссия', 'contains', 'Банковские комиссии', 0],
] as const;

export function seedDemo({ company, user, legalEntity }: Demo) {
  const legalEntityId = legalEntity('ООО «СтройДом»').id;
  addSyncRun(company, {
    provider: 'dry_run',
    cursorJson: { demo: true },
    createdAt: daysFromNow(-12),
  });
  addSyncRun(company, { provider: 'onec_commerceml', createdAt: daysFromNow(-6, '17:40') });
  addSyncRun(company, {
    provider: 'sber_openapi_sync',
    error: { code: 'bank_timeout', message: 'Банк не ответил за 30 секунд.' },
    createdAt: daysFromNow(-2, '09:05'),
  });
  const createdAt = daysFromNow(-1, '09:05');
  const bankRun = addSyncRun(company, {
    provider: 'sber_openapi_sync',
    cursorJson: { transactionCount: 14, applied: 12, skippedDuplicate: 2, watermarkIso: createdAt },
    createdAt,
  });
  bankConnections.of(company).insert({
    ...BANK_DRAFT,
    legalEntityId: legalEntity('ИП Соколова А. В.').id,
  });
  bankConnections.of(company).insert({
    ...BANK_DRAFT,
    legalEntityId,
    label: 'Основной счёт',
    accountNumber: '40702810138000012345',
    oauthExpiresAt: daysFromNow(140),
    lastRunId: bankRun.id,
  });

  const stockRun = addSyncRun(company, {
    provider: 'moysklad',
    createdAt: daysFromNow(-3, '08:00'),
  });
  moyskladConnections
    .of(company)
    .insert({ legalEntityId, status: 'active', isTokenAccepted: true, lastRunId: stockRun.id });

  for (const [matchSubstring, matchMode, article, priority] of RULES) {
    const item = known(items.of(company).find('name', article));
    rules.of(company).insert({
      matchSubstring,
      matchMode,
      priority,
      itemId: item.id,
      directionScope: item.type,
      legalEntityId: null,
      accountId: null,
    });
  }

  notify(company, [user.id], {
    type: 'integration_sync_finished',
    title: 'Выписка Сбера загружена',
    body: 'Проведено 12 операций, 2 уже были в журнале.',
    payload: { href: '/app/integrations' },
    createdAt,
  });
}

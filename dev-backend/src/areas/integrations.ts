import type { IntegrationSyncRun } from '@/api/integrations';
import type { Area } from '../core/area';
import { apiType, resource } from '../core/resource';
import { daysFromNow } from '../core/time';
import type { Demo } from '../demo';
import { addSyncRun, syncRuns, viewOfSyncRun } from './integrations/runs';

const runResource = resource(
  syncRuns,
  apiType<IntegrationSyncRun>(),
)({
  path: '/integration/sync/runs',
  module: ['integrations', 'inventory'],
  entityType: null,
  listShape: 'list',
  only: ['list'],
  equal: ['provider'],
  view: viewOfSyncRun,
});

function seedDemo({ company }: Demo) {
  addSyncRun(company, { provider: 'dry_run', createdAt: daysFromNow(-12) });
  addSyncRun(company, { provider: 'onec_commerceml', createdAt: daysFromNow(-6, '17:40') });
  addSyncRun(company, {
    provider: 'sber_openapi_sync',
    error: { code: 'bank_timeout', message: 'Банк не ответил за 30 секунд.' },
    createdAt: daysFromNow(-2, '09:05'),
  });
  const createdAt = daysFromNow(-1, '09:05');
  addSyncRun(company, {
    provider: 'sber_openapi_sync',
    cursorJson: { transactionCount: 14, applied: 12, skippedDuplicate: 2, watermarkIso: createdAt },
    createdAt,
  });
}

export const integrationsArea: Area = { routes: [runResource], seedDemo };

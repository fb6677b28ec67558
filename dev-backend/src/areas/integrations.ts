import type { IntegrationSyncRun, QueueHealth } from '@/api/integrations';
import type { Area } from '../core/area';
import { can, router } from '../core/http';
import { apiType, resource } from '../core/resource';
import { authorizeUrl, consentPage } from './integrations/bankConsent';
import { banks } from './integrations/banks';
import { seedDemo } from './integrations/demo';
import { moysklad, moyskladResource } from './integrations/moysklad';
import { ruleResource } from './integrations/rules';
import { addSyncRun, syncRuns, viewOfSyncRun } from './integrations/runs';

const runResource = resource(
  syncRuns,
  apiType<IntegrationSyncRun>(),
)({
  path: '/integration/sync/runs',
  module: ['integrations', 'inventory', 'marketplace', 'onec'],
  entityType: null,
  listShape: 'list',
  only: ['list'],
  equal: ['provider'],
  view: viewOfSyncRun,
});

const queue = router();

queue.get('/integration/queue/health', can('integrations'), (c) =>
  c.json<QueueHealth>({ enabled: true, worker: { configured: true, ready: true } }),
);

queue.post('/integration/sync/dry-run', can('integrations'), (c) => {
  addSyncRun(c.var.me.company, { provider: 'dry_run', cursorJson: { demo: true } });
  return c.json({ queued: true });
});

export const integrationsArea: Area = { routes: [runResource, ruleResource, queue], seedDemo };

/** Banks and МойСклад. An area of their own, because they refuse in plain text. */
export const connectionsArea: Area = {
  routes: [banks, authorizeUrl, moyskladResource, moysklad],
  open: [consentPage],
  plainTextErrors: true,
};

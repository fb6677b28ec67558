import type * as api from '@/api/marketplaceApi';
import type { Area } from '../core/area';
import type { Demo } from '../core/demoCompany';
import { badRequest } from '../core/errors';
import { bodyOf, can, canSee, done, router, textOf } from '../core/http';
import { notify } from '../core/notices';
import { apiType, resource } from '../core/resource';
import { Collection, known } from '../core/store';
import { daysFromNow } from '../core/time';
import { addSyncRun } from './integrations/runs';
import { products } from './inventory/records';

type Company = { id: string };

/** No marketplace is ever called, so the keys themselves are not kept. */
const connections = new Collection<Omit<api.MarketplaceConnection, 'id'>>();
const orders = new Collection<Omit<api.MarketplaceOrder, 'id'>>();
const mappings = new Collection<api.MarketplaceMapping>();

const NAMES = { wb: 'WB', ozon: 'Ozon' };

function codeOf(value: unknown): api.MarketplaceCode {
  if (value !== 'wb' && value !== 'ozon') throw badRequest('Неизвестный маркетплейс.');
  return value;
}

const SCRIPTED_ORDERS = [
  ['delivered', 4875],
  ['shipped', 2028],
  ['new', 1014],
] as const;

/** Each synchronisation brings three more orders. */
function synchronise(company: Company, marketplace: api.MarketplaceCode, createdAt?: string) {
  const table = orders.of(company);
  for (const [normalizedStatus, amount] of SCRIPTED_ORDERS) {
    table.insert({
      marketplace,
      externalOrderId:
        marketplace === 'wb' ? `${18_420_731 + table.size * 17}` : `0471-${2093 + table.size}-1`,
      normalizedStatus,
      amount: amount.toFixed(2),
      commissionAmount: (amount * 0.17).toFixed(2),
      currency: 'RUB',
      createdAt,
    });
  }
  addSyncRun(company, { provider: `marketplace_${marketplace}`, isQueued: false, createdAt });
  return SCRIPTED_ORDERS.length;
}

const orderResource = resource(
  orders,
  apiType<api.MarketplaceOrder>(),
)({
  path: '/marketplace/orders',
  module: 'marketplace',
  entityType: null,
  listShape: 'list',
  only: ['list'],
});

const mappingResource = resource(
  mappings,
  apiType<api.MarketplaceMapping>(),
)({
  path: '/marketplace/mappings',
  module: 'marketplace',
  entityType: null,
  listShape: 'list',
  only: ['list', 'create'],
  equal: ['marketplace'],
  required: { externalSku: 'Укажите артикул на маркетплейсе.' },
  accept: (patch, { company }) => {
    if (!products.of(company).get(patch.productId))
      throw badRequest('Товар с таким идентификатором не найден.');
    const existing = mappings.of(company).where('marketplace', codeOf(patch.marketplace));
    if (existing.some(({ externalSku }) => externalSku === patch.externalSku)) {
      throw badRequest('Этот артикул уже сопоставлен.');
    }
    return patch;
  },
});

const own = router();

own.get('/marketplace/connections', can('marketplace'), (c) =>
  c.json<api.MarketplaceConnection[]>(connections.of(c.var.me.company).all()),
);

own.post('/marketplace/connections', can('marketplace'), async (c) => {
  const body = await bodyOf<api.MarketplaceConnectionInput>(c);
  const marketplace = codeOf(body.marketplace);
  if (!textOf(body.apiKey)) throw badRequest('Укажите ключ.');
  const fields = { status: 'active', hasApiKey: true, hasClientId: textOf(body.clientId) !== '' };
  const table = connections.of(c.var.me.company);
  const before = table.find('marketplace', marketplace);
  if (before) table.update(before.id, fields);
  else table.insert({ ...fields, marketplace, lastSyncAt: null });
  return done(c);
});

own.post('/marketplace/sync', can('marketplace'), async (c) => {
  const { company } = c.var.me;
  const marketplace = codeOf((await bodyOf(c)).marketplace);
  const connection = connections.of(company).find('marketplace', marketplace);
  if (!connection) throw badRequest(`Сначала сохраните ключ ${NAMES[marketplace]}.`);
  connections.of(company).update(connection.id, { lastSyncAt: new Date().toISOString() });
  return c.json<{ syncedOrders: number }>({ syncedOrders: synchronise(company, marketplace) });
});

own.post('/marketplace/mappings/suggest', canSee('marketplace'), async (c) => {
  const { company } = c.var.me;
  const marketplace = codeOf((await bodyOf(c)).marketplace);
  const mapped = mappings.of(company).where('marketplace', marketplace);
  return c.json<api.MarketplaceMappingSuggestion[]>(
    products
      .of(company)
      .all()
      .filter(
        ({ id, itemType }) => itemType !== 'service' && !mapped.some((one) => one.productId === id),
      )
      .slice(0, 50)
      .map(({ id, name, primaryBarcode }) => ({
        productId: id,
        name,
        suggestedExternalSku: primaryBarcode,
      })),
  );
});

function seedDemo({ company, user }: Demo) {
  const lastSyncAt = daysFromNow(-1, '08:30');
  connections.of(company).insert({
    marketplace: 'wb',
    status: 'active',
    hasApiKey: true,
    hasClientId: false,
    lastSyncAt,
  });
  const count = synchronise(company, 'wb', lastSyncAt);
  const productId = known(products.of(company).find('sku', 'ГР-10')).id;
  mappings.of(company).insert({ marketplace: 'wb', productId, externalSku: '174820391' });
  notify(company, [user.id], {
    type: 'marketplace_sync',
    title: 'Новые заказы на WB',
    body: `Загружено заказов: ${count}.`,
    payload: { href: '/app/marketplace' },
    createdAt: lastSyncAt,
  });
}

export const marketplaceArea: Area = { routes: [orderResource, mappingResource, own], seedDemo };

import type { UsageMode } from '@/access/companySettings';
import type { ModuleKey } from '@/access/moduleAccess';

/** "money" is the money section, readable with the right to finance or to deals. */
export type CatalogModuleKey = ModuleKey | 'money';

/** An entry of the app menu. */
export type NavItem = {
  key: string;
  /** Path in the web app. */
  route: string;
  labelRu: string;
  /** The user may hide it. */
  userConfigurable: boolean;
  /** Never in the menu; links lead there. */
  navMenuLocked?: boolean;
  /** The module whose read right it needs. */
  moduleKey: CatalogModuleKey | null;
  /** With `requiresManagerOrAbove` too, managers pass as well. */
  requiresOwnerOrAdmin?: boolean;
  requiresManagerOrAbove?: boolean;
  requiresTrainingModule?: boolean;
  hideWhenUsageMode?: readonly UsageMode[];
};

/** A section of a page that can be hidden on its own. Its id is unique within the page only. */
export type UiPageBlock = {
  blockId: string;
  labelRu: string;
  /** For chips and tiles. */
  stripLabelRu?: string;
  /** Under which its screen keeps whether the section is open. */
  storageKeyLegacy: string;
  hideWhenUsageMode?: readonly UsageMode[];
};

export type UiPage = {
  pageKey: string;
  titleRu: string;
  moduleKey: CatalogModuleKey | null;
  blocks: readonly UiPageBlock[];
};

type NavRules = Partial<Omit<NavItem, 'key' | 'route' | 'labelRu' | 'moduleKey'>>;

const nav = (
  key: string,
  segment: string,
  labelRu: string,
  moduleKey: CatalogModuleKey | null,
  rules: NavRules = {},
): NavItem => ({
  key,
  route: `/app/${segment}`,
  labelRu,
  userConfigurable: true,
  moduleKey,
  ...rules,
});

const locked: NavRules = { userConfigurable: false, navMenuLocked: true };
const fixed: NavRules = { userConfigurable: false };
const managers: NavRules = { requiresOwnerOrAdmin: true, requiresManagerOrAbove: true };

export const NAV_ITEMS: readonly NavItem[] = [
  nav('dashboard', 'dashboard', 'Дашборд', 'dashboard', managers),
  nav('advisor', 'advisor', 'Мой Tavrix', 'advisor'),
  nav('money', 'money', 'Деньги', 'money', { ...managers, hideWhenUsageMode: ['people_focus'] }),
  nav('tasks', 'tasks', 'Задачи', 'tasks', { hideWhenUsageMode: ['money_only'] }),
  nav('deals', 'deals', 'Сделки', 'deals'),
  nav('projects', 'projects', 'Проекты', 'projects', { hideWhenUsageMode: ['money_only'] }),
  nav('presentations', 'presentations', 'Презентации', 'presentations'),
  nav('people', 'people', 'Кадры', 'people', { hideWhenUsageMode: ['money_only'] }),
  nav('documents', 'documents', 'Документы', 'documents'),
  nav('directories', 'directories', 'Справочники', 'directories'),
  nav('inventory', 'inventory', 'Склад', 'inventory'),
  nav('crm', 'crm', 'CRM', 'crm'),
  nav('campaigns', 'campaigns', 'Рассылки', 'campaigns'),
  nav('training', 'training', 'Обучение', 'training', { requiresTrainingModule: true }),
  nav('fiscal', 'fiscal', 'Кассы', 'fiscal', locked),
  nav('marketplace', 'marketplace', 'Маркетплейсы', 'marketplace', locked),
  nav('onec', 'onec', '1С', 'onec', locked),
  nav('reports', 'reports', 'Отчеты', 'reports', locked),
  nav('import', 'import', 'Импорт', 'import', locked),
  nav('integrations', 'integrations', 'Интеграции', 'integrations', locked),
  nav('company', 'company', 'Компания', null, { requiresOwnerOrAdmin: true }),
  nav('storage', 'storage', 'Диск', 'storage'),
  nav('profile', 'profile', 'Профиль', null, fixed),
  nav('notificationSettings', 'notifications-settings', 'Уведомления', null, fixed),
  nav('interfaceDisplay', 'interface-display', 'Отображение интерфейса', null, fixed),
  nav('chronicle', 'chronicle', 'Хроника', 'chronicle'),
  nav('loginHistory', 'login-history', 'История входов', null, {
    ...fixed,
    requiresOwnerOrAdmin: true,
  }),
];

/** Keys under which sections were first stored, where they differ from "page-block". */
const STORAGE_KEYS: Readonly<Record<string, string>> = {
  'company-messenger-telegram': 'company-telegram-messenger',
  'company-messenger-max': 'company-max-messenger',
};

function storageKey(pageKey: string, blockId: string) {
  const prefix = pageKey === 'documents' ? 'docs' : pageKey;
  const key = `${prefix}-${blockId.replaceAll('_', '-')}`;
  return STORAGE_KEYS[key] ?? key;
}

/** Block id, label, short label, usage modes without the block. */
type BlockRow<BlockId> = [BlockId, string, string?, UsageMode[]?];

const page = <PageKey extends string, BlockId extends string>(
  pageKey: PageKey,
  titleRu: string,
  moduleKey: CatalogModuleKey | null,
  rows: BlockRow<BlockId>[],
) => ({
  pageKey,
  titleRu,
  moduleKey,
  blocks: rows.map(([blockId, labelRu, stripLabelRu, hideWhenUsageMode]) => ({
    blockId,
    labelRu,
    ...(stripLabelRu && { stripLabelRu }),
    storageKeyLegacy: storageKey(pageKey, blockId),
    ...(hideWhenUsageMode && { hideWhenUsageMode }),
  })),
});

/** The first block of a page is the card on which it opens. */
const PAGES = [
  page('dashboard', 'Дашборд', 'dashboard', [
    ['summary', 'Сводный'],
    ['plan_fact', 'План / факт'],
    ['money', 'Деньги', undefined, ['people_focus']],
    ['people_tasks', 'Кадры и задачи', undefined, ['money_only']],
    ['executive', 'Сводные данные', undefined, ['money_only']],
    ['chart', 'График: доход и расход', 'График', ['people_focus', 'money_only']],
    ['crm', 'CRM: воронка лидов', 'CRM', ['money_only']],
  ]),
  page('money', 'Деньги', 'money', [
    ['balances_ops', 'Остатки по счетам и операции', 'Остатки и операции'],
    ['quick_actions', 'Быстрые действия', 'Быстрые действия'],
    ['items', 'Статьи приходов и расходов', 'Статьи'],
    ['registry', 'Реестр приходов и расходов', 'Реестр'],
  ]),
  page('tasks', 'Задачи', 'tasks', [
    ['create', 'Постановка задач', 'Постановка'],
    ['summary', 'Статистика задач', 'Статистика'],
  ]),
  page('deals', 'Сделки', 'deals', [['registry', 'Реестр сделок', 'Реестр']]),
  page('projects', 'Проекты', 'projects', [['filters', 'Фильтры проектов', 'Фильтры']]),
  page('presentations', 'Презентации', 'presentations', [
    ['registry', 'Реестр презентаций', 'Реестр'],
  ]),
  page('people', 'Кадры', 'people', [
    ['employees', 'Сотрудники: список, создание и импорт', 'Сотрудники'],
    ['staffing', 'Штатное расписание', 'Штатка'],
    ['eval', 'Оценка сотрудников (реестр)', 'Оценка'],
    ['member_access', 'Доступ сотрудника (роль и модули)', 'Доступ'],
    ['my-mailbox', 'Мой почтовый ящик', 'Почта'],
    ['member_training', 'Доп. разделы обучения сотруднику', 'Обучение'],
    ['timesheet', 'Табели сотрудников', 'Табели'],
  ]),
  page('documents', 'Документы', 'documents', [
    ['hub_menu', 'Разделы документов', 'Разделы'],
    ['leads_registry', 'Реестр лидов (CRM)', 'Лиды'],
    ['employees', 'Сотрудники'],
    ['projects_registry', 'Реестр проектов', 'Проекты'],
    ['counterparties', 'Контрагенты'],
  ]),
  page('directories', 'Справочники', 'directories', [['links', 'Быстрые переходы', 'Переходы']]),
  page('inventory', 'Склад', 'inventory', [
    ['groups', 'Группы товаров и услуг', 'Группы'],
    ['products', 'Товары и услуги', 'Товары'],
    ['shipments', 'Реестр отгрузок', 'Отгрузки'],
    ['balances', 'Остатки'],
  ]),
  page('crm', 'CRM', 'crm', [
    ['board', 'Воронка и контакты', 'Воронка'],
    ['contact_card', 'Карточка контакта', 'Контакт'],
  ]),
  page('campaigns', 'Рассылки', 'campaigns', [
    ['list', 'Список кампаний', 'Список'],
    ['detail', 'Кампания', 'Кампания'],
  ]),
  page('training', 'Обучение', 'training', [
    ['admin', 'Управление разделами и материалами', 'Управление'],
    ['employee', 'Мои разделы обучения', 'Мои разделы'],
  ]),
  page('fiscal', 'Кассы', 'fiscal', [
    ['connections', 'Подключения касс', 'Подключения'],
    ['receipts', 'Чеки'],
    ['webhook_audit', 'Журнал webhook', 'Webhook'],
  ]),
  page('marketplace', 'Маркетплейсы', 'marketplace', [
    ['connections', 'Подключения и синхронизация', 'Синхронизация'],
    ['mapping', 'Сопоставление товаров', 'Сопоставление'],
    ['connections_list', 'Подключения'],
    ['orders', 'Заказы'],
  ]),
  page('onec', '1С', 'onec', [
    ['upload_sync', 'Загрузка и синхронизация', 'Загрузка'],
    ['batch_history', 'История загрузок', 'История'],
  ]),
  page('reports', 'Отчеты', 'reports', [
    ['main', 'Отчет и выгрузка', 'Отчет'],
    ['schedules', 'Расписание email-отчетов', 'Расписание'],
  ]),
  page('import', 'Импорт', 'import', [['main', 'Импорт данных', 'Импорт']]),
  page('integrations', 'Интеграции', 'integrations', [
    ['banks', 'Банки и выписки', 'Банки'],
    ['moysklad', 'МойСклад'],
    ['categorization', 'Автокатегоризация платежей', 'Категории'],
    ['sync_runs', 'Журнал синхронизаций', 'Журнал'],
    ['bulk_import', 'Массовый импорт', 'Импорт'],
  ]),
  page('company', 'Компания', null, [
    ['profile', 'Профиль компании', 'Профиль'],
    ['companies', 'Компании'],
    ['settings', 'Настройки компании', 'Настройки'],
    ['training-module', 'Модуль «Обучение»', 'Обучение'],
    ['proposal-template', 'Шаблон коммерческого предложения', 'КП'],
    ['mail-settings', 'Почта компании', 'Почта'],
    ['messenger-telegram', 'Telegram (бот компании)', 'Telegram'],
    ['messenger-max', 'MAX (бот компании)', 'MAX'],
    ['telephony', 'Корпоративная телефония'],
    ['campaign-roles', 'Роли рассылок', 'Рассылки'],
    ['email-templates', 'Шаблоны писем', 'Шаблоны'],
    ['legal', 'Юрлица компании', 'Юрлица'],
    ['invitations', 'Приглашения сотрудников', 'Приглашения'],
    ['152fz', '152-ФЗ'],
    ['storage', 'Хранилище компании', 'Хранилище'],
    ['plan_period', 'План (период)', 'План'],
  ]),
  page('storage', 'Диск компании', 'storage', [['company_disk', 'Файлы компании', 'Файлы']]),
  page('chronicle', 'Хроника', 'chronicle', [
    ['events_all', 'Вся хроника', 'Вся'],
    ['events_me', 'Моя хроника', 'Моя'],
  ]),
  page('profile', 'Профиль', null, [
    ['main', 'Профиль'],
    ['timesheet', 'Табель (отметки)', 'Табель'],
    ['projects', 'Мои проекты', 'Проекты'],
    ['ack', 'Подтверждение инструкций/документов', 'Подтверждения'],
    ['appeals', 'Обращения'],
    ['notifications', 'Уведомления', 'Уведомления'],
    ['evaluation', 'Моя оценка эффективности', 'Оценка'],
    ['payroll', 'Финансы сотрудника', 'Финансы'],
    ['target_facts', 'Планы по показателям', 'Планы'],
  ]),
];

export const UI_PAGES: readonly UiPage[] = PAGES;

type Page = (typeof PAGES)[number];
export type PageKey = Page['pageKey'];
/** A block of that page, or of any. */
export type BlockId<Key extends PageKey = PageKey> = Extract<
  Page,
  { pageKey: Key }
>['blocks'][number]['blockId'];

export const NAV_KEY_BY_ROUTE: ReadonlyMap<string, string> = new Map(
  NAV_ITEMS.map(({ route, key }) => [route, key]),
);

/** The menu entry that a web-app path without its query stands for; deeper paths have none. */
export const getNavKeyForRoute = (route: string): string | null =>
  NAV_KEY_BY_ROUTE.get(route.split('?')[0] || route) ?? null;

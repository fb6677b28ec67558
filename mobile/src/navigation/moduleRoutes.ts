/** The names of the module screens: a vocabulary apart from the access keys of `ModuleKey`. */
export const moduleRoutes = [
  { key: 'dashboard', label: 'Дашборд' },
  { key: 'advisor', label: 'Мой Tavrix' },
  { key: 'money', label: 'Деньги' },
  { key: 'tasks', label: 'Задачи' },
  { key: 'deals', label: 'Сделки' },
  { key: 'projects', label: 'Проекты' },
  { key: 'presentations', label: 'Презентации' },
  { key: 'people', label: 'Кадры' },
  { key: 'documents', label: 'Документы' },
  { key: 'directories', label: 'Справочники' },
  { key: 'inventory', label: 'Склад' },
  { key: 'crm', label: 'Клиенты (CRM)' },
  { key: 'training', label: 'Обучение' },
  { key: 'fiscal', label: 'Кассы' },
  { key: 'marketplace', label: 'Маркетплейсы' },
  { key: 'onec', label: '1С' },
  { key: 'reports', label: 'Отчеты' },
  { key: 'import', label: 'Импорт' },
  { key: 'integrations', label: 'Интеграции' },
  { key: 'company', label: 'Компания' },
  { key: 'storage', label: 'Диск' },
  { key: 'profile', label: 'Профиль' },
  { key: 'notificationSettings', label: 'Уведомления' },
  { key: 'interfaceDisplay', label: 'Отображение интерфейса' },
  { key: 'loginHistory', label: 'История входов' },
  { key: 'chronicle', label: 'Хроника' },
] as const satisfies readonly { key: string; label: string }[];

export type ModuleRouteKey = (typeof moduleRoutes)[number]['key'];
export type ModuleRoute = { key: ModuleRouteKey; label: string };

export const isModuleRouteKey = (name: unknown): name is ModuleRouteKey =>
  moduleRoutes.some((route) => route.key === name);

/** Reached from the header, from other screens and from links, never from a menu. */
export const MOBILE_MENU_EXCLUDED_ROUTE_KEYS: ReadonlySet<ModuleRouteKey> = new Set([
  'chronicle',
  'loginHistory',
  'profile',
  'interfaceDisplay',
  'notificationSettings',
]);

/** What a module screen accepts: read when it gains focus, acted on once, then removed. */
export type ModuleRouteParams = {
  /** money */
  from?: string;
  to?: string;
  periodType?: 'day' | 'week' | 'month' | 'year';
  legalEntityId?: string;
  /** money, documents */
  projectId?: string;
  /** tasks */
  highlightTaskId?: string;
  filterProjectId?: string;
  /** crm */
  openContactId?: string;
  highlightContactId?: string;
  openCommunicationsInbox?: true;
  /** crm, documents, deals, projects */
  highlightEmailId?: string;
  /** documents */
  open?: DocumentsSectionKey;
  highlightDocId?: string;
  cpEdit?: string;
  showDirectoriesQuickMenu?: true;
  /** documents, deals */
  counterpartyId?: string;
  /** deals */
  openDealId?: string;
  /** projects */
  openProjectId?: string;
  /** presentations */
  openPresentationId?: string;
  /** inventory */
  openSection?: InventorySectionKey;
  warehouseId?: string;
  highlightProductId?: string;
  /** people */
  editEmployee?: string;
  /** company */
  tab?: 'company' | 'employees' | 'chronicle' | 'logins';
};

export type DocumentsSectionKey =
  | 'cp-create'
  | 'cp-registry'
  | 'doc-create'
  | 'doc-create-hr'
  | 'doc-registry'
  | 'doc-registry-counterparty'
  | 'doc-registry-hr'
  | 'employees-registry'
  | 'projects-registry'
  | 'deals-registry'
  | 'leads-registry'
  | 'goods-registry';

export type InventorySectionKey =
  'warehouses' | 'products' | 'balances' | 'receipt' | 'adjustment' | 'shipments';

/** `params` is present only when it holds at least one parameter. */
export type MobileNavTarget = { screen: ModuleRouteKey; params?: ModuleRouteParams };

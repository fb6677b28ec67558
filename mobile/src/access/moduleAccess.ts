export const ROLES_IN_COMPANY = ['owner', 'admin', 'manager', 'employee', 'viewer'] as const;
export type RoleInCompany = (typeof ROLES_IN_COMPANY)[number];

export const MODULE_LABELS_RU = {
  finance: 'Финансы',
  deals: 'Сделки',
  documents: 'Документы',
  people: 'Кадры / офис',
  tasks: 'Задачи',
  projects: 'Проекты',
  directories: 'Справочники',
  dashboard: 'Дашборд',
  chronicle: 'Хроника',
  ai_chat: 'AI-чат',
  advisor: 'Мой Tavrix',
  inventory: 'Склад',
  integrations: 'Интеграции',
  crm: 'CRM',
  fiscal: 'Фискализация',
  import: 'Импорт',
  marketplace: 'Маркетплейс',
  onec: '1С',
  reports: 'Отчёты',
  training: 'Обучение',
  storage: 'Диск компании',
  presentations: 'Презентации',
  communications: 'Коммуникации (мессенджеры)',
  campaigns: 'Рассылки',
} as const;

export type ModuleKey = keyof typeof MODULE_LABELS_RU;
export const MODULE_KEYS = Object.keys(MODULE_LABELS_RU) as ModuleKey[];

export type ModuleAccessEntry = { read: boolean; write: boolean };
export type ModuleAccessMap = Partial<Record<ModuleKey, ModuleAccessEntry>>;

/** Below the administrator these are never implied: they need a grant in the access map. */
export const MODULE_KEYS_EXPLICIT_GRANT_ONLY: readonly ModuleKey[] = ['storage'];
export const MODULE_KEYS_EXCLUDED_FROM_MEMBER_EDITOR: readonly ModuleKey[] = ['ai_chat'];
export const MODULE_KEYS_MEMBER_EDITOR = MODULE_KEYS.filter(
  (key) => !MODULE_KEYS_EXCLUDED_FROM_MEMBER_EDITOR.includes(key),
);

type Role = RoleInCompany | null | undefined;
type AccessMap = ModuleAccessMap | null | undefined;

export const requiresExplicitModuleGrant = (key: ModuleKey) =>
  MODULE_KEYS_EXPLICIT_GRANT_ONLY.includes(key);

export function effectiveCanReadModule(role: Role, map: AccessMap, key: ModuleKey): boolean {
  if (role === 'owner' || role === 'admin') return true;
  if (requiresExplicitModuleGrant(key)) return map?.[key]?.read === true;
  if (role === 'manager' || role === 'employee' || role === 'viewer') {
    return !map || map[key]?.read === true;
  }
  return false;
}

export function effectiveCanWriteModule(role: Role, map: AccessMap, key: ModuleKey): boolean {
  if (role === 'viewer') return false;
  if (role === 'owner' || role === 'admin') return true;
  if (requiresExplicitModuleGrant(key)) return map?.[key]?.write === true;
  if (role === 'manager' || role === 'employee') return !map || map[key]?.write === true;
  return false;
}

export const effectiveCanReadMoneySection = (role: Role, map: AccessMap) =>
  effectiveCanReadModule(role, map, 'finance') || effectiveCanReadModule(role, map, 'deals');

/** Each right decides about the web app's section of the same name, but for these. */
const KEYS_WITHOUT_SECTION: readonly ModuleKey[] = ['finance', 'communications'];

/** Whether a web-app link may be followed, or a menu entry that stands for it shown. */
export function canNavigateToAppPath(path: string, role: Role, map: AccessMap): boolean {
  const canRead = (key: ModuleKey) => effectiveCanReadModule(role, map, key);
  if (!path.startsWith('/app/')) return true;
  if (path.startsWith('/app/ai')) return canRead('ai_chat');
  if (path.startsWith('/app/advisor')) return canRead('advisor');
  if (path.startsWith('/app/crm/inbox')) return canRead('communications') || canRead('crm');
  const section = path.split('/')[2] ?? '';
  if (section === 'money') return effectiveCanReadMoneySection(role, map);
  const key = MODULE_KEYS.find((one) => one === section);
  return !key || KEYS_WITHOUT_SECTION.includes(key) || canRead(key);
}

const editorDefault = (key: ModuleKey): ModuleAccessEntry => {
  const granted = !requiresExplicitModuleGrant(key);
  return { read: granted, write: granted };
};

const accessOver = (keys: readonly ModuleKey[]): ModuleAccessMap =>
  Object.fromEntries(keys.map((key) => [key, editorDefault(key)]));

export const createFullModuleAccess = () => accessOver(MODULE_KEYS);
export const createMemberEditorModuleAccess = () => accessOver(MODULE_KEYS_MEMBER_EDITOR);

export function sanitizeModuleAccessForMemberEditorSave(map: ModuleAccessMap): ModuleAccessMap {
  const kept: ModuleAccessMap = {};
  for (const key of MODULE_KEYS_MEMBER_EDITOR) {
    const entry = map[key];
    if (entry) kept[key] = { read: entry.read, write: entry.write };
  }
  return kept;
}

export const hydrateMemberEditorModuleAccess = (map: AccessMap): ModuleAccessMap => ({
  ...createMemberEditorModuleAccess(),
  ...sanitizeModuleAccessForMemberEditorSave(map ?? {}),
});

export function membershipModuleAccessFromInvitation(
  role: string,
  map: AccessMap,
): ModuleAccessMap | null {
  if (role === 'manager') return map ?? null;
  if (role === 'employee' || role === 'viewer') return map ?? createFullModuleAccess();
  return null;
}

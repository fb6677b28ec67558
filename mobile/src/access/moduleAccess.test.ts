import {
  canNavigateToAppPath,
  createFullModuleAccess,
  effectiveCanReadModule,
  effectiveCanReadMoneySection,
  effectiveCanWriteModule,
  hydrateMemberEditorModuleAccess,
  MODULE_KEYS,
  type ModuleAccessMap,
  type ModuleKey,
  membershipModuleAccessFromInvitation,
  type RoleInCompany,
  sanitizeModuleAccessForMemberEditorSave,
} from './moduleAccess';

const tasksOnly: ModuleAccessMap = { tasks: { read: true, write: false } };
const diskClosed: ModuleAccessMap = { storage: { read: false, write: false } };
const diskOpen: ModuleAccessMap = { storage: { read: true, write: true } };
const asText = { tasks: { read: 'true', write: 1 } } as unknown as ModuleAccessMap;

const ALL = 'all';
const ALL_BUT_DISK = 'all but the disk';

test.each<[RoleInCompany | null, ModuleAccessMap | null, string, string]>([
  // role, access map, may read, may write
  ['owner', null, ALL, ALL],
  ['owner', diskClosed, ALL, ALL],
  ['admin', tasksOnly, ALL, ALL],
  ['manager', null, ALL_BUT_DISK, ALL_BUT_DISK],
  ['employee', null, ALL_BUT_DISK, ALL_BUT_DISK],
  ['employee', tasksOnly, 'tasks', ''],
  ['employee', diskOpen, 'storage', 'storage'],
  ['employee', asText, '', ''],
  ['manager', {}, '', ''],
  ['viewer', null, ALL_BUT_DISK, ''],
  ['viewer', diskOpen, 'storage', ''],
  [null, null, '', ''],
  [null, tasksOnly, '', ''],
])('%s with the map %j reads %s and writes %s', (role, map, reads, writes) => {
  const named = (may: typeof effectiveCanReadModule) => {
    const keys = MODULE_KEYS.filter((key) => may(role, map, key));
    if (keys.length === MODULE_KEYS.length) return ALL;
    const isAllButDisk = keys.length === MODULE_KEYS.length - 1 && !keys.includes('storage');
    return isAllButDisk ? ALL_BUT_DISK : keys.join();
  };
  expect(named(effectiveCanReadModule)).toBe(reads);
  expect(named(effectiveCanWriteModule)).toBe(writes);
});

test.each<[ModuleKey, boolean]>([
  ['finance', true],
  ['deals', true],
  ['tasks', false],
])('who may read %s alone gets into the money section: %s', (key, open) => {
  const map = { [key]: { read: true, write: false } };
  expect(effectiveCanReadMoneySection('employee', map)).toBe(open);
});

test.each<[string, ModuleKey | null, boolean]>([
  // path, the only module that may be read, may be opened
  ['/app/tasks/42', 'tasks', true],
  ['/app/tasks/42', 'projects', false],
  ['/app/money', 'deals', true],
  ['/app/money', 'tasks', false],
  ['/app/crm/inbox', 'crm', true],
  ['/app/crm/inbox', 'communications', true],
  ['/app/crm/contacts', 'communications', false],
  ['/app/ai/settings', 'ai_chat', true],
  ['/app/ai/settings', 'advisor', false],
  ['/app/advisor', 'advisor', true],
  ['/app/storage', 'storage', true],
  ['/app/company', null, true],
  ['/app/login-history', null, true],
  ['/legal/privacy', null, true],
])('the link %s with only %s readable: %s', (path, key, open) => {
  const map = key ? { [key]: { read: true, write: false } } : {};
  expect(canNavigateToAppPath(path, 'employee', map)).toBe(open);
});

test('the rights editor keeps what it shows and drops the rest', () => {
  const stored: ModuleAccessMap = { ...tasksOnly, ai_chat: { read: true, write: true } };
  expect(sanitizeModuleAccessForMemberEditorSave(stored)).toEqual(tasksOnly);

  const shown = hydrateMemberEditorModuleAccess(stored);
  expect(Object.keys(shown)).toHaveLength(MODULE_KEYS.length - 1);
  expect(shown).toMatchObject({ ...tasksOnly, ...diskClosed, crm: { read: true, write: true } });
});

test.each<[string, ModuleAccessMap | null, ModuleAccessMap | null]>([
  ['admin', tasksOnly, null],
  ['manager', tasksOnly, tasksOnly],
  ['manager', null, null],
  ['employee', tasksOnly, tasksOnly],
  ['viewer', null, { ...createFullModuleAccess(), ...diskClosed }],
  ['guest', tasksOnly, null],
])('an invited %s with the map %j gets the right one', (role, invited, map) => {
  expect(membershipModuleAccessFromInvitation(role, invited)).toEqual(map);
});

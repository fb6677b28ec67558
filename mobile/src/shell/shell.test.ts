import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { menuRoutes } from './menuRoutes';
import { OVERLAYS, type Overlay, type OverlayFlags } from './overlays';
import { createBackHandler } from './useShellBack';

const menus = (input: Partial<Parameters<typeof menuRoutes>[0]>) => {
  const { drawer, primary, more } = menuRoutes({
    usageMode: 'full',
    isOwnerOrAdmin: true,
    navVisible: () => true,
    ...input,
  });
  const keys = (routes: { key: ModuleRouteKey }[]) => routes.map(({ key }) => key);
  return { primary, drawer: keys(drawer), more: keys(more) };
};

test.each([
  ['full', ['dashboard', 'money', 'tasks', 'people'], []],
  ['money_only', ['dashboard', 'money'], ['tasks', 'projects', 'people']],
  ['people_focus', ['dashboard', 'tasks', 'people'], ['money']],
] as const)('the usage mode %s decides tabs and menus', (usageMode, tabs, nowhere) => {
  const { primary, drawer, more } = menus({ usageMode });
  expect(primary).toEqual(tabs);
  expect(more).toHaveLength(8);
  for (const key of nowhere) expect([...drawer, ...more]).not.toContain(key);
});

test('the company module is for owners and administrators', () => {
  expect(menus({}).drawer).toContain('company');
  expect(menus({ isOwnerOrAdmin: false }).drawer).not.toContain('company');
});

test('a hidden module is in no menu, and the next one takes its place', () => {
  const { primary, more } = menus({ navVisible: (key) => key !== 'money' && key !== 'deals' });
  expect(primary).toEqual(['dashboard', 'tasks', 'people']);
  expect(more).not.toContain('deals');
  expect(more).toHaveLength(8);
});

test('back closes the overlays in their order, then waits before it leaves', () => {
  jest.useFakeTimers();
  const flags = Object.fromEntries(OVERLAYS.map((name) => [name, false])) as OverlayFlags;
  const closed: Overlay[] = [];
  const back = createBackHandler(() => ({
    flags,
    show: (_, overlay) => {
      if (!overlay) return;
      flags[overlay] = false;
      closed.push(overlay);
    },
  }));
  flags.bell = true;
  flags.drawer = true;
  expect([back(), back()]).toEqual([true, true]);
  expect(closed).toEqual(['drawer', 'bell']);
  expect(back()).toBe(true);
  jest.advanceTimersByTime(400);
  expect(back()).toBe(false);
  expect(closed).toHaveLength(2);
  jest.useRealTimers();
});

/*
 * Scripts what a user does in the app and in the empty app, and notes a value for each figure on
 * the way. A part gets a fresh phone, starts the app on it, waits for a known text and then goes
 * on by taps, keys or scrolling. Steps of one part share the page and what it has loaded, so their
 * order decides what counts as a first visit and what as a return. Steps whose result isn't passed
 * to `note` only prepare the next one.
 */
import type { Locator } from 'playwright-core';
import { menuModules } from './figures.ts';
import type { Phone, Wanted } from './phone.ts';

/** Keeps one value of a figure. */
type Note = (figure: string, value: number) => void;

/** What is done with a phone of its own. Both apps give figures of the same names where they can. */
export type Part = {
  /**
   * Must match a figure's `name` or `empty`, as a part is chosen by these names when only some
   * figures are wanted.
   */
  figures: readonly string[];
  /** Its figures are no times, so it may go at full speed. */
  isSlow?: false;
  /**
   * Laid over the sign-in and `USED_PHONE`, so its values win. Parts of the empty app run without
   * it.
   */
  storage?: Record<string, string>;
  measure: (phone: Phone, note: Note) => Promise<void>;
};

const YEAR_MS = 365 * 86_400_000;
const day = (time: number) => new Date(time).toISOString().slice(0, 10);

/**
 * An action on a locator that matches several elements throws, hence the first.
 */
const visible = (locator: Locator) => locator.filter({ visible: true }).first();
// The last one: the dashboard has a card named like a tab of the bottom bar.
const tab = ({ page }: Phone, name: string) =>
  page.getByRole('tab', { name, exact: true }).filter({ visible: true }).last();
const button = ({ page }: Phone, name: string | RegExp) =>
  visible(page.getByRole('button', { name, exact: true }));

/**
 * Opens the menu but leaves the entry untouched, so that a caller can time the tap on it alone.
 * The menu stays open until the entry is tapped or the caller goes back.
 */
async function menuEntry(phone: Phone, label: string) {
  await button(phone, 'Меню').tap();
  return phone.page.locator('[aria-modal="true"]').getByText(label, { exact: true });
}

/** The company's settings hide some modules from the menu. */
async function offeredModules(phone: Phone) {
  // Once this entry is there, the menu's text can be read; each line of it is compared with a
  // whole label.
  await (await menuEntry(phone, 'Дашборд')).waitFor();
  const offered = (await phone.page.locator('[aria-modal="true"]').innerText()).split('\n');
  // A modal gets this role, and reacts to Escape, only once its animation has ended.
  await phone.page.getByRole('dialog').waitFor();
  // Closes the menu again, as `menuEntry` begins by tapping its button.
  await phone.back();
  return menuModules.filter(({ label }) => offered.includes(label));
}

// What each module shows once it can be used. Rows of data, not the frame around them.
const DASHBOARD: Wanted = { text: 'Остаток на счетах' };
const MONEY: Wanted = { text: 'Корпоративная карта' };
const TASKS: Wanted = { text: 'Согласовать смету на кровлю' };
const TASK: Wanted = { text: 'Отправила новую версию', within: '[aria-modal="true"]' };

/** A user who has worked here before. */
export const USED_PHONE = { 'cs:tasks-list': '1', qor_onboarding_v1_dismissed: '1' };
const yearOfMoneyOpen = () => {
  const params = { from: day(Date.now() - YEAR_MS), to: day(Date.now()) };
  const routes = [{ name: 'dashboard' }, { name: 'money', params }];
  // Index 1 is the second route, so the app opens on money, with the dashboard before it.
  const state = { routes: [{ name: 'Main', state: { index: 1, routes } }] };
  return { 'mobile-nav-state-v1': JSON.stringify(state) };
};

/** Nobody taps before having looked at the screen. */
const LOOK_MS = 2_000;
/** Ten seconds. */
const SCROLLED_POINTS = 20_000;

export const appParts: Part[] = [
  {
    figures: menuModules.flatMap(({ key }) => [`open ${key}`, `views ${key}`]),
    async measure(phone, note) {
      await phone.start(DASHBOARD, '');
      await phone.quiet(LOOK_MS);
      for (const { key, label } of await offeredModules(phone)) {
        const name = `open ${key}`;
        // The entry is awaited before `tap` is called, so opening the menu doesn't count. A new
        // module has no text known here to wait for, hence 'settled'.
        note(name, await phone.tap(name, await menuEntry(phone, label), 'settled'));
        note(`views ${key}`, await phone.views());
      }
    },
  },
  {
    figures: ['start', 'first JavaScript'],
    async measure(phone, note) {
      note('start', await phone.start(DASHBOARD));
      // Read right after the start, before other modules add their scripts to the sum.
      note('first JavaScript', await phone.scriptSize());
    },
  },
  {
    figures: ['to money', 'to money again', 'to tasks', 'to tasks again', 'open a record'],
    async measure(phone, note) {
      const go = async (name: string, label: string, wanted: Wanted) =>
        note(name, await phone.tap(name, tab(phone, label), wanted));
      await phone.start(DASHBOARD, '');
      await phone.quiet(LOOK_MS);
      await go('to money', 'Деньги', MONEY);
      await go('to tasks', 'Задачи', TASKS);
      // Tasks came in between, so this is a real switch back to a module that was open before.
      await go('to money again', 'Деньги', MONEY);
      await go('to tasks again', 'Задачи', TASKS);
      // Relies on the last switch having ended at the tasks.
      const row = visible(phone.page.getByText(TASKS.text));
      note('open a record', await phone.tap('open a record', row, TASK));
    },
  },
  {
    figures: ['keystroke'],
    async measure(phone, note) {
      await phone.start(DASHBOARD, '');
      await phone.tap('', tab(phone, 'Задачи'), TASKS);
      const field = visible(phone.page.getByPlaceholder('Новая задача…'));
      note('keystroke', await phone.type('keystroke', field, 'plitka'));
    },
  },
  {
    figures: ['scroll', 'no rows yet'],
    storage: yearOfMoneyOpen(),
    async measure(phone, note) {
      // The stored navigation state opens money directly, so its text is awaited instead of the
      // dashboard's.
      await phone.start(MONEY, '');
      await phone.tap('', tab(phone, 'Реестр'), { text: 'Развернуть' });
      // The list is unfolded before the scrolling; the button's new text tells that it is done.
      await phone.tap('', button(phone, /^Развернуть/), { text: 'Свернуть список' });
      const { perSecond, empty } = await phone.scroll('scroll', SCROLLED_POINTS);
      note('scroll', perSecond);
      // A share from 0 to 1 becomes per cent: 3 looks without rows out of 40 give 7.5.
      note('no rows yet', empty * 100);
    },
  },
  {
    figures: ['memory'],
    isSlow: false,
    async measure(phone, note) {
      await phone.start(DASHBOARD, '');
      const modules = await offeredModules(phone);
      const goRound = async () => {
        for (const { label } of modules) {
          await (await menuEntry(phone, label)).tap();
          await phone.quiet(150);
        }
        // Each round ends on the same screen, so that the readings can be compared.
        await tab(phone, 'Дашборд').tap();
        return phone.memory();
      };
      await goRound();
      // The first round loads the modules' code and fills caches, so the second one's end is the
      // base. Readings of 40, 46 and 47 MB after the three rounds give a gain of 1.
      const before = await goRound();
      note('memory', (await goRound()) - before);
    },
  },
];

/** The same on the empty app. */
export const emptyParts: Part[] = [
  {
    figures: ['start', 'first JavaScript', 'switch', 'switch again', 'open a record'],
    async measure(phone, note) {
      const text = (name: string) => visible(phone.page.getByText(name, { exact: true }));
      const go = async (name: string, label: string, wanted: string) =>
        note(name, await phone.tap(name, text(label), { text: wanted }));
      note('start', await phone.start({ text: 'Home' }));
      note('first JavaScript', await phone.scriptSize());
      // 'switch' and 'switch again' are what the figures for money, tasks and the menu's modules
      // name as their counterpart.
      await go('switch', 'Rows', 'Row 1');
      await go('open a record', 'Row 2', 'Opened 2');
      // Leaves the record first and then the rows, so that the last step opens them a second time.
      await phone.back();
      await text('Back').tap();
      await go('switch again', 'Rows', 'Row 1');
    },
  },
  {
    figures: ['keystroke'],
    async measure(phone, note) {
      await phone.start({ text: 'Home' }, '');
      const field = phone.page.getByPlaceholder('Field');
      // The same letters as in the app, as the budget is a ratio of the two times.
      note('keystroke', await phone.type('keystroke', field, 'plitka'));
    },
  },
  {
    figures: ['scroll', 'no rows yet'],
    async measure(phone, note) {
      await phone.start({ text: 'Home' }, '');
      await phone.tap('', phone.page.getByText('Rows'), { text: 'Row 1' });
      const { perSecond, empty } = await phone.scroll('scroll', SCROLLED_POINTS);
      note('scroll', perSecond);
      note('no rows yet', empty * 100);
    },
  },
  {
    figures: ['memory'],
    isSlow: false,
    async measure(phone, note) {
      await phone.start({ text: 'Home' }, '');
      const goRound = async () => {
        await visible(phone.page.getByText('Rows')).tap();
        await phone.quiet(150);
        await visible(phone.page.getByText('Back')).tap();
        return phone.memory();
      };
      // Three rounds as in the app, with only the third one's gain noted.
      await goRound();
      const before = await goRound();
      note('memory', (await goRound()) - before);
    },
  },
];

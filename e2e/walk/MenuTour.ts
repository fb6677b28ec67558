import type { Phone } from './Phone.ts';
import { ancestry, labelOf, type View } from './views.ts';

const MORE_CARDS = /^Ещё \d+$/;
const ALL_TILES = 'Все разделы';
/** What the header opens apart from the menu. The bell and the reminders are modals. */
const HEADER = ['Отображение интерфейса', 'Напоминания', 'Уведомления', 'Профиль'];

type Listener = { onStep: (trail: string[]) => void; onFault: (text: string) => void };

const isPressable = ({ props }: View) => props.focusable && !props.accessibilityState?.disabled;
const isTab = ({ props }: View) => props.accessibilityRole === 'tab';
const isFolded = ({ props }: View) => props.accessibilityState?.expanded === false;

const isIn = (view: View, component: string) =>
  [...ancestry(view)].some(({ type }) => typeof type !== 'string' && type?.name === component);

/** Opens everything that a user's menus offer, with every page card and section, and changes nothing. */
export class MenuTour {
  steps = 0;
  private readonly seen = new Set<string>();

  constructor(
    private readonly phone: Phone,
    private readonly listener: Listener,
  ) {}

  async run() {
    for (let tries = 0; tries < 20 && !this.control('Меню'); tries++) await this.phone.settle(100);
    await this.press('Меню');
    const entries = this.controls()
      .filter((view) => isIn(view, 'MenuEntry'))
      .map(labelOf);
    if (entries.length === 0) this.listener.onFault('The menu is empty');
    await this.closeModals();

    for (const path of [...entries.map((one) => ['Меню', one]), ...HEADER.map((one) => [one])]) {
      this.listener.onStep(path);
      this.seen.clear();
      for (const label of path) await this.press(label);
      await this.openParts(path);
      await this.closeModals();
      // Covered screens stay mounted, and every further step would pay for them.
      await this.press('AI Tavrix, на главную');
    }
  }

  /** The parts of the open card come before the next card. */
  private async openParts(path: string[]) {
    for (;;) {
      this.steps++;
      if (this.control('Повторить')) this.listener.onFault('The screen shows an error');
      const part = this.nextPart() ?? (await this.nextHiddenCard());
      if (!part) return;
      this.seen.add(this.nameOf(part));
      this.listener.onStep([...path, labelOf(part).slice(0, 30)]);
      await this.phone.tap(part);
    }
  }

  /** Tabs go from the bottom up, because inner ones lie below those that would replace them. */
  private nextPart() {
    const controls = this.controls().filter((view) => !isIn(view, 'MobileBottomNav'));
    const exit = controls.find((view) => labelOf(view) === ALL_TILES);
    const isTile = (view: View) =>
      !exit && (isIn(view, 'TileGrid') || isIn(view, 'EnterCardsBody'));
    const fresh = controls.filter((view) => !this.seen.has(this.nameOf(view)));
    return fresh.find(isFolded) ?? fresh.find(isTile) ?? exit ?? fresh.findLast(isTab);
  }

  private async nextHiddenCard() {
    const more = this.controls().find((view) => MORE_CARDS.test(labelOf(view)));
    if (!more) return undefined;
    await this.phone.tap(more);
    return this.controls().find(
      (view) => isIn(view, 'OverflowRow') && !this.seen.has(this.nameOf(view)),
    );
  }

  /** Without counters, which change as the data loads. */
  private nameOf(view: View) {
    return labelOf(view).replace(/\d+/g, '');
  }

  private controls() {
    return this.phone.visible().views.filter(isPressable);
  }

  private control(label: string) {
    return this.controls().find((view) => labelOf(view).split(/[:,] \d/)[0] === label);
  }

  private async press(label: string) {
    const control = this.control(label);
    if (control) await this.phone.tap(control);
    else this.listener.onFault(`There is no "${label}"`);
  }

  private async closeModals() {
    for (let tries = 0; tries < 5 && this.phone.visible().modal; tries++) {
      if (tries > 0) await this.phone.settle(400);
      await this.phone.pressBack();
    }
  }
}

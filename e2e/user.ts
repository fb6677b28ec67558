import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Locator, Page } from 'playwright-core';

type Tokens = { accessToken: string; refreshToken: string };
type Role = 'admin' | 'manager' | 'employee' | 'viewer';
type Rights = Record<string, { read: boolean; write: boolean }>;

export type Stage = {
  browser: Browser;
  /** Where the backend and the app are served. */
  url: string;
  /** For pictures; none are taken without it. */
  pictures: string | null;
  opened: User[];
};

const PASSWORD = 'Journey-2026!';
const PATIENCE_MS = 15_000;
const CONTROL_ROLES = [
  'button',
  'link',
  'tab',
  'checkbox',
  'radio',
  'switch',
  'menuitem',
  'option',
] as const;

const WINDOW = '[aria-modal="true"]';

let counter = 0;
const unique = () => `${Date.now().toString(36)}${(++counter).toString(36)}`;

/**
 * Someone at a phone. Everything is found by what the user reads: a text or label given as a string
 * is matched whole, a regular expression matches a part. Only the window in front is searched, and
 * in it only what is visible. Each step waits until it can be done.
 */
export class User {
  readonly password = PASSWORD;
  readonly trouble: string[] = [];
  readonly console: string[] = [];
  private apiToken: Promise<string> | null = null;
  private openPage: Page | null = null;

  private constructor(
    private readonly stage: Stage,
    readonly name: string,
    readonly email: string,
    private readonly tokens: Tokens,
  ) {
    stage.opened.push(this);
  }

  /** The owner of a company that has just been founded. */
  static async signUp(stage: Stage, name = 'Анна Ковалёва', companyName = 'ООО «Север»') {
    const email = `owner-${unique()}@example.com`;
    const person = { email, password: PASSWORD, name, companyName };
    await call(stage.url, 'POST', '/auth/mobile/self-register', person);
    const tokens = await call<Tokens>(stage.url, 'POST', '/auth/mobile/verify-email', {
      token: new URL(await lastLink(stage.url, email)).searchParams.get('token'),
    });
    return new User(stage, name, email, tokens);
  }

  /** Another member of the same company, with a phone of their own. */
  async colleague(roleInCompany: Role, name = 'Пётр Сомов', moduleAccess?: Rights) {
    const email = `${roleInCompany}-${unique()}@example.com`;
    const { token } = await this.api<{ token: string }>('POST', '/companies/invitations', {
      email,
      roleInCompany,
      ...(moduleAccess ? { moduleAccess } : {}),
    });
    const tokens = await call<Tokens>(this.stage.url, 'POST', '/auth/mobile/register-invitation', {
      token,
      email,
      password: this.password,
      name,
    });
    return new User(this.stage, name, email, tokens);
  }

  /** The owner of another company. */
  stranger(name = 'Игорь Белов', companyName = 'ООО «Юг»') {
    return User.signUp(this.stage, name, companyName);
  }

  /** A request to the backend in this user's name: to prepare data, or to look at what was stored. */
  async api<T = unknown>(method: string, path: string, body?: unknown) {
    // A session of its own: the app renews and ends the other one as it likes.
    this.apiToken ??= call<Tokens>(this.stage.url, 'POST', '/auth/mobile/login', {
      email: this.email,
      password: this.password,
    }).then(({ accessToken }) => accessToken);
    return call<T>(this.stage.url, method, path, body, await this.apiToken);
  }

  /** Where the newest letter to this user leads. */
  mailedLink() {
    return lastLink(this.stage.url, this.email);
  }

  /** Opens the app, signed in unless told otherwise. Later calls go to another address. */
  async open(path = '/', { signedIn = true } = {}) {
    this.openPage ??= await this.takePhone(signedIn);
    await this.openPage.goto(this.stage.url + path);
  }

  private async takePhone(signedIn: boolean) {
    const { browser, url, pictures } = this.stage;
    const session = [
      { name: 'mobile-access-token', value: this.tokens.accessToken },
      { name: 'mobile-refresh-token', value: this.tokens.refreshToken },
    ];
    const context = await browser.newContext({
      viewport: { width: 412, height: 915 },
      deviceScaleFactor: pictures ? 2 : 1,
      hasTouch: true,
      isMobile: true,
      locale: 'ru-RU',
      timezoneId: 'Europe/Moscow',
      acceptDownloads: true,
      storageState: {
        cookies: [],
        origins: signedIn ? [{ origin: url, localStorage: session }] : [],
      },
    });
    context.setDefaultTimeout(PATIENCE_MS);
    const page = await context.newPage();
    page.on('pageerror', (error) => this.trouble.push(error.stack ?? error.message));
    page.on('console', (message) => {
      this.console.push(`${message.type()}: ${message.text()}`);
      // What a screen failed with is caught around it and logged; the user sees an apology.
      if (message.type() === 'error' && /^\w*Error: /.test(message.text())) {
        this.trouble.push(message.text());
      }
    });
    return page;
  }

  /** Playwright's page, for what has no word here. */
  get page(): Page {
    if (!this.openPage) throw new Error(`${this.name} has not opened the app: call open() first`);
    return this.openPage;
  }

  get isOpen() {
    return this.openPage !== null;
  }

  /** The topmost window, or the whole page when none is open. */
  get front(): Locator {
    return this.page.locator(`body, ${WINDOW}:not(${WINDOW} *)`).filter({ visible: true }).last();
  }

  text(text: string | RegExp): Locator {
    return this.front.getByText(text, { exact: true }).filter({ visible: true });
  }

  /** Anything that can be pressed, by its label. */
  control(name: string | RegExp): Locator {
    return CONTROL_ROLES.map((role) => this.front.getByRole(role, { name, exact: true }))
      .reduce((any, one) => any.or(one))
      .filter({ visible: true });
  }

  /** An input, by its label or placeholder. */
  field(label: string | RegExp): Locator {
    const named = this.front
      .getByLabel(label, { exact: true })
      .or(this.front.getByPlaceholder(label, { exact: true }));
    return this.front.locator('input, textarea, select').and(named).filter({ visible: true });
  }

  async sees(...texts: (string | RegExp)[]) {
    for (const text of texts) await this.text(text).first().waitFor();
  }

  /** Waits until the text is gone. Wait for what comes instead first, or it may not be there yet. */
  async seesNo(text: string | RegExp) {
    await this.text(text).first().waitFor({ state: 'hidden' });
  }

  async taps(target: string | RegExp | Locator) {
    const isName = typeof target === 'string' || target instanceof RegExp;
    await (isName ? this.control(target) : target).tap();
  }

  /** A long press, as it opens the menu of a message. */
  async holds(text: string | RegExp) {
    await this.text(text).last().click({ delay: 450 });
  }

  async types(label: string | RegExp, text: string) {
    await this.field(label).fill(text);
  }

  /** Pictures in light and dark, when the journeys are run with --pictures. */
  async takesPicture(name: string) {
    const { pictures } = this.stage;
    if (!pictures) return;
    mkdirSync(pictures, { recursive: true });
    for (const colorScheme of ['dark', 'light'] as const) {
      await this.page.emulateMedia({ colorScheme });
      await this.page.screenshot({ path: join(pictures, `${name}-${colorScheme}.png`) });
    }
  }
}

/** Repeats a check until it holds: for what the backend stores, or the app keeps, after a step. */
export async function eventually<T>(check: () => T | Promise<T>): Promise<T> {
  const giveUpAt = Date.now() + PATIENCE_MS;
  for (;;) {
    try {
      return await check();
    } catch (error) {
      if (Date.now() > giveUpAt) throw error;
      await pause(100);
    }
  }
}

async function lastLink(url: string, email: string) {
  const letters = await call<{ link: string | null }[]>(
    url,
    'GET',
    `/dev/mail?to=${encodeURIComponent(email)}`,
  );
  const link = letters[0]?.link;
  if (!link) throw new Error(`No letter with a link came to ${email}`);
  return link;
}

async function call<T>(
  url: string,
  method: string,
  path: string,
  body?: unknown,
  token?: string,
): Promise<T> {
  const answer = await fetch(`${url}/api${path}`, {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(token ? { Authorization: `Bearer ${token}` } : {}),
    },
    signal: AbortSignal.timeout(PATIENCE_MS),
    ...(body === undefined ? {} : { body: JSON.stringify(body) }),
  });
  const text = await answer.text();
  if (!answer.ok) throw new Error(`${method} ${path} was answered with ${answer.status}: ${text}`);
  return (text === '' ? {} : JSON.parse(text)) as T;
}

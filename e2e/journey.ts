import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from '@playwright/test';
import { User } from './user.ts';

const { BACKEND_URL = '', JOURNEY_OPTIONS = '' } = process.env;

/** What a user does, told from the sign-in on. `user` owns a company that nobody else uses. */
export const journey = test.extend<{ user: User }>({
  user: async ({ browser }, use, info) => {
    const stage = {
      browser,
      url: BACKEND_URL,
      pictures: JOURNEY_OPTIONS.includes('pictures') ? join(import.meta.dirname, 'pictures') : null,
      isImpatient: JOURNEY_OPTIONS.includes('impatient'),
      isSlow: JOURNEY_OPTIONS.includes('slow'),
      opened: [] as User[],
    };
    await use(await User.signUp(stage));
    const consoles = stage.opened
      .filter(({ isOpen }) => isOpen)
      .map((user) => [user.name, user.page.url(), ...user.console, ''].join('\n'));
    const path = info.outputPath('console.log');
    writeFileSync(path, consoles.join('\n'));
    info.attachments.push({ name: 'console', contentType: 'text/plain', path });
    await Promise.all(browser.contexts().map((context) => context.close()));
    const trouble = stage.opened.flatMap((user) => user.trouble);
    if (trouble.length > 0) throw new Error(`The page raised an error: ${trouble.join('\n')}`);
  },
});

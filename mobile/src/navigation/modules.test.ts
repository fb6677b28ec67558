import { NAV_ITEMS } from '@/uiPreferences/interfaceCatalog';
import { mobileNavFromWebAppHref } from './mobileNavFromWebAppHref';
import { moduleRoutes } from './moduleRoutes';

const { readdirSync, readFileSync } = require('node:fs');
declare const __dirname: string;

test.each(moduleRoutes)(
  '"$key" is in the interface catalog, and its web link opens it',
  ({ key }) => {
    const route = NAV_ITEMS.find((item) => item.key === key)?.route;
    expect(route && mobileNavFromWebAppHref(route)).toEqual({ screen: key });
  },
);

test('the guide names every file in which a new module needs a row', () => {
  const read = (file: string): string => readFileSync(`${__dirname}/../${file}`, 'utf8');
  const files: string[] = readdirSync(`${__dirname}/..`, { recursive: true });
  const withRows = files.filter(
    (file) =>
      /^(?!features).*(?<!\.test)\.tsx?$/.test(file) &&
      // Any module would do whose key means nothing else.
      /'directories'|\bdirectories:/.test(read(file)),
  );
  const [, step = ''] = read('../../docs/adding-a-module.md').split(/\*\*Register\*\*|\n6\. /);
  const named = Array.from(step.matchAll(/`([^`]+\.tsx?)`/g), ([, file]) => file);
  expect(named.sort()).toEqual(withRows.sort());
});

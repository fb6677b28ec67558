// Every role opens all that its menus offer, with the demo company in one usage mode.
import { readFileSync } from 'node:fs';
import vm from 'node:vm';
import { freePort, startBackend } from '../../scripts/backend.mjs';
import {
  call,
  DEMO_PASSWORD,
  DEMO_PEOPLE,
  signedInStorage,
  signIn,
  type Tokens,
} from '../session.ts';
import { MenuTour } from './MenuTour.ts';
import { Phone } from './Phone.ts';

const PEOPLE = { ...DEMO_PEOPLE, admin: 'olga@stroydom.ru' };

const [bundleFile = '', usageMode, flag] = process.argv.slice(2);
const bundle = new vm.Script(readFileSync(bundleFile, 'utf8'), { filename: 'bundle.js' });
const { url } = await startBackend({ port: await freePort() });

const { accessToken } = await signIn(url, DEMO_PEOPLE.owner);
const asOwner = <T>(method: string, path: string, body?: object) =>
  call<T>(url, method, path, body, accessToken);
const { currentCompanyId } = await asOwner<{ currentCompanyId: string }>('GET', '/auth/profile');
await asOwner('PATCH', `/companies/${currentCompanyId}`, {
  settings: { usageMode, trainingModuleEnabled: true },
});

const faults = new Set<string>();
process.on('unhandledRejection', (error) => faults.add(`Unhandled rejection: ${error}`));

async function tourAs(role: string, email: string) {
  let trail: string[] = [];
  const onStep = (steps: string[]) => {
    trail = steps;
    if (flag === '--trace') console.log([role, ...steps].join(' > '));
  };
  const onFault = (text: string) =>
    faults.add(`${[role, ...trail].join(' > ')}: ${text.slice(0, 400)}`);
  // The administrator works for two companies, and has to name one.
  const login = { email, password: DEMO_PASSWORD, companyId: currentCompanyId };
  const tokens = await call<Tokens>(url, 'POST', '/auth/mobile/login', login);
  const storage = new Map(Object.entries(signedInStorage(tokens)));
  const phone = new Phone({ bundle, apiBaseUrl: `${url}/api`, storage, onFault, isStrict: true });
  const tour = new MenuTour(phone, { onStep, onFault });
  await tour.run();
  phone.switchOff();
  return `${tour.steps} as ${role}`;
}

const counts: string[] = [];
for (const [role, email] of Object.entries(PEOPLE)) counts.push(await tourAs(role, email));

console.log(`screens and cards: ${counts.join(', ')}`);
for (const fault of faults) console.log(`  ${fault}`);
process.exit(faults.size > 0 ? 1 : 0);

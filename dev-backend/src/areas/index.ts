import { onCompanyCreated } from '../core/accounts';
import type { Area } from '../core/area';
import { account } from './account';
import { advisorArea } from './advisor';
import { chronicleArea } from './chronicle';
import { communicationsArea } from './communications';
import { companies } from './companies';
import { crmArea } from './crm';
import { dashboardArea } from './dashboard';
import { dataDeletion } from './dataDeletion';
import { dealsArea } from './deals';
import { dev } from './dev';
import { documentsArea } from './documents';
import { filesArea } from './files';
import { fiscalArea } from './fiscal';
import { helpArea } from './help';
import { hrArea } from './hr';
import { importArea } from './import';
import { connectionsArea, integrationsArea } from './integrations';
import { inventoryArea } from './inventory';
import { mailArea } from './mail';
import { marketplaceArea } from './marketplace';
import { money } from './money';
import { noticesArea } from './notices';
import { notificationSettings } from './notificationSettings';
import { onecArea } from './onec';
import { people } from './people';
import { presentationsArea } from './presentations';
import { projectsArea } from './projects';
import { proposalsArea } from './proposals';
import { remindersArea } from './reminders';
import { reportsArea } from './reports';
import { taskMessagesArea } from './taskMessages';
import { tasksArea } from './tasks';
import { trainingArea } from './training';

/** Every area of the backend, one line each. Seeds run in this order. */
export const areas: Area[] = [
  account,
  dataDeletion,
  companies,
  people,
  projectsArea,
  filesArea,
  documentsArea,
  tasksArea,
  taskMessagesArea,
  hrArea,
  trainingArea,
  money,
  dealsArea,
  crmArea,
  proposalsArea,
  presentationsArea,
  inventoryArea,
  marketplaceArea,
  integrationsArea,
  connectionsArea,
  importArea,
  fiscalArea,
  onecArea,
  mailArea,
  communicationsArea,
  noticesArea,
  notificationSettings,
  remindersArea,
  dashboardArea,
  reportsArea,
  advisorArea,
  helpArea,
  // Logs events for the records seeded above.
  chronicleArea,
  dev,
];

for (const { seedCompany } of areas) if (seedCompany) onCompanyCreated(seedCompany);

import { daysFromNow } from '../../core/time';
import type { Demo } from '../../demo';
import { crmContacts } from '../crm/records';
import { deals } from '../deals/records';
import { BLANK_PROPOSAL, proposals, proposalTemplates, templateOf } from './records';
import { writeSections } from './writing';

const OFFERS = [
  ['Дом в Нагорном', 'Дом из газобетона под ключ, 186 м²', 'sent', 70],
  ['Дом в Нагорном', 'Благоустройство участка и забор', 'draft', 2],
  ['Ремонт кофейни «Зерно»', 'Отделка зала и кухни без закрытия', 'sent', 40],
  ['Ремонт кофейни «Зерно»', 'Летняя веранда на 24 места', 'ready', 3],
  ['Клиника на Варшавском шоссе', 'Навес для детского отделения', 'cancelled', 25],
  ['Шоурум «Северный квартал»', 'Отделка квартир, корпус 3', 'ready', 5],
] as const;

export function seedProposals({ company, project }: Demo) {
  proposalTemplates.of(company).update(templateOf(company).id, {
    headerText: 'ООО «СтройДом» — строительство и ремонт с 2017 года',
    footerText: 'Москва, ул. Менжинского, д. 38, офис 214 · stroydom.ru',
    defaultContactPersonJson: {
      name: 'Дмитрий Волков',
      phone: '+7 903 118-45-90',
      email: 'dmitry@stroydom.ru',
    },
  });
  for (const [projectName, title, status, age] of OFFERS) {
    const { id: projectId, counterpartyId } = project(projectName);
    const aiMemo = { promisedResult: `${title}: в срок и по твёрдой цене.` };
    proposals.of(company).insert({
      ...BLANK_PROPOSAL,
      title,
      status,
      projectId,
      counterpartyId,
      crmContactId:
        crmContacts.of(company).find('counterpartyId', counterpartyId ?? '')?.id ?? null,
      dealId: deals.of(company).find('counterpartyId', counterpartyId ?? '')?.id ?? null,
      validUntil: daysFromNow(30 - age, '12:00'),
      bodyJson: { contentFormat: 'sections', sections: writeSections(aiMemo), aiMemo },
      hasDocx: status !== 'draft',
      createdAt: daysFromNow(-age, '11:00'),
    });
  }
}

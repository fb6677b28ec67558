import type { Demo } from '../../core/demoCompany';
import { daysFromNow } from '../../core/time';
import { crmContacts } from '../crm/records';
import { tasks } from '../tasks/records';
import { BLANK_PRESENTATION, presentations } from './records';
import { writeSlides, writeStructure } from './writing';

// biome-ignore format: a table
const DECKS = [
  ['Дом в Нагорном: ход работ и бюджет', 'ready', 'project_defense', 'MEETING', 'Дом в Нагорном', 1],
  ['Летняя веранда для кофейни «Зерно»', 'structure_review', 'commercial_offer', 'EMAIL', 'Ремонт кофейни «Зерно»', 2],
  ['Тендер на отделку корпуса 3', 'design', 'tender', 'DOCUMENT', 'Шоурум «Северный квартал»', 4],
  ['Клиника: ремонт без остановки приёма', 'failed', 'case_study', 'ONLINE', 'Клиника на Варшавском шоссе', 6],
  ['Итоги квартала для инвестора', 'materials', 'management_report', 'MEETING', null, 9],
  ['Охрана труда на объекте', 'draft', 'training_info', null, null, 15],
] as const;

export function seedPresentations({ company, project }: Demo) {
  for (const [title, status, type, usageMode, projectName, age] of DECKS) {
    const createdAt = daysFromNow(-age, '12:00');
    const linked = projectName && project(projectName);
    const brief = {
      taskDescription: 'Показать, что уже сделано, что впереди и какие решения нужны от заказчика.',
      audience: 'Заказчик и его технический консультант',
      goal: 'Согласовать следующий этап работ',
    };
    const structure = linked && writeStructure({ title, brief });
    const wasGenerated = status === 'ready' || status === 'failed';
    presentations.of(company).insert({
      ...BLANK_PRESENTATION,
      ...(linked && {
        projectId: linked.id,
        counterpartyId: linked.counterpartyId,
        crmContactId: crmContacts.of(company).find('projectId', linked.id)?.id ?? null,
        taskId: tasks.of(company).find('projectId', linked.id)?.id ?? null,
      }),
      ...(wasGenerated &&
        structure && {
          designThemeId: 'business',
          brand: { mood: 'strict', showLogo: true },
          job: { startedAt: createdAt, fails: status === 'failed' },
          slides: writeSlides(structure),
        }),
      title,
      status,
      type,
      usageMode,
      brief: status === 'draft' ? null : brief,
      structure,
      approved: status === 'structure_review' ? null : structure,
      createdAt,
    });
  }
}

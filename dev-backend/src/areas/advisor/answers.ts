import type { AdvisorAction } from '@/api/advisorApi';
import { canRead, canWrite } from '../../core/http';
import type { Me } from '../../core/sessions';
import { daysFromNow, localDay } from '../../core/time';
import { crmContacts, defaultStages } from '../crm/records';
import { inPeriod, items, kopecks, operations } from '../money/records';
import { totalsOf } from '../money/reports';
import { isClosed, isOverdue, seesTask, tasks } from '../tasks/records';

/** A proposal to create a task keeps the task's title until it is confirmed. */
export type Proposal = AdvisorAction & { taskTitle?: string };
type Answer = { content: string; actions: Proposal[] };

const rub = (sum: number) => `${Math.round(sum / 100).toLocaleString('ru-RU')}\u00a0₽`;

const link = (title: string, href: string): Proposal => ({
  id: href,
  kind: 'navigate',
  title,
  href,
});

const proposeTask = (me: Me, taskTitle: string): Proposal[] =>
  canWrite(me, 'tasks')
    ? [
        {
          id: 'task',
          kind: 'mutation',
          confirmationText: `Создать задачу «${taskTitle}»`,
          taskTitle,
        },
      ]
    : [];

const NO_MONEY_RIGHTS: Answer = {
  content: 'У вас нет доступа к финансам компании, поэтому цифр я не назову.',
  actions: [],
};

function lastMonth({ company }: Me) {
  const period = { from: localDay(daysFromNow(-30)), to: localDay() };
  const found = operations
    .of(company)
    .all()
    .filter((one) => inPeriod(one, period));
  return { ...period, found, ...totalsOf(found) };
}

/** No supplier can lower these. */
const NOT_NEGOTIABLE = /зарплат|оклад|преми|налог|взнос|без статьи/i;

function expenses(me: Me): Answer {
  if (!canRead(me, 'finance')) return NO_MONEY_RIGHTS;
  const { from, to, found, income, expense } = lastMonth(me);
  const sums = new Map<string, number>();
  for (const { type, itemId, amount } of found) {
    const name = items.of(me.company).get(itemId)?.name ?? 'Без статьи';
    if (type === 'expense') sums.set(name, (sums.get(name) ?? 0) + kopecks(amount));
  }
  const top = [...sums].sort((a, b) => b[1] - a[1]).slice(0, 5);
  const actions = [link('Открыть «Деньги»', `/app/money?from=${from}&to=${to}`)];
  if (!top[0]) {
    return {
      content: `За ${from} — ${to} расходов нет. Загрузите выписку, и я разберу её.`,
      actions,
    };
  }
  const [name, sum = 0] = top.find(([item]) => !NOT_NEGOTIABLE.test(item)) ?? [];
  const steps = [
    name &&
      `«${name}» — ${Math.round((sum / expense) * 100)}% расходов. Скидка в 5% сбережёт ${rub(sum / 20)}.`,
    'Попросите у постоянных поставщиков отсрочку на 14 дней.',
    'Сверяйте расходы с планом: отклонения видны на дашборде.',
  ].filter(Boolean);
  return {
    content: [
      `### Расходы за ${from} — ${to}`,
      `Вы потратили **${rub(expense)}** при доходе ${rub(income)}.`,
      [
        '| Статья | Сумма |',
        '|---|--:|',
        ...top.map(([item, spent]) => `| ${item} | ${rub(spent)} |`),
      ].join('\n'),
      '**С чего начать**',
      steps.map((step, index) => `${index + 1}. ${step}`).join('\n'),
    ].join('\n\n'),
    actions: [...actions, ...proposeTask(me, `Пересмотреть расходы: ${name ?? top[0][0]}`)],
  };
}

function revenue(me: Me): Answer {
  if (!canRead(me, 'finance')) return NO_MONEY_RIGHTS;
  const stages = (canRead(me, 'crm') ? defaultStages(me.company) : []).map(
    ({ id, name }) => `- ${name}: **${crmContacts.of(me.company).where('stageId', id).length}**`,
  );
  return {
    content: [
      `За последние 30 дней выручка составила **${rub(lastMonth(me).income)}**. Быстрее всего её поднимут те, кто уже в воронке.`,
      stages.join('\n'),
      'Позвоните тем, кто получил предложение и не ответил, а прошлым клиентам предложите повторный заказ.',
    ].join('\n\n'),
    actions: [link('Открыть CRM', '/app/crm'), ...proposeTask(me, 'Обзвонить тёплых лидов')],
  };
}

const openTasksOf = (me: Me) =>
  canRead(me, 'tasks')
    ? tasks
        .of(me.company)
        .all()
        .filter((task) => seesTask(task, me) && !isClosed(task))
    : [];

function today(me: Me): Answer {
  const open = openTasksOf(me);
  const urgent = open
    .filter(({ deadlineAt }) => deadlineAt)
    .sort((a, b) => String(a.deadlineAt).localeCompare(String(b.deadlineAt)))
    .slice(0, 5)
    .map(({ title, deadlineAt }) => `- ${title} — срок ${localDay(deadlineAt ?? '')}`);
  return {
    content: `Открытых задач: **${open.length}**, из них просрочено: **${open.filter(isOverdue).length}**.\n\n${urgent.join('\n') || 'Срочных задач нет.'}`,
    actions: [link('Открыть задачи', '/app/tasks')],
  };
}

const contract = (): Answer => ({
  content: [
    'Перед подписанием проверьте:',
    '- **предмет**: что именно и в каком объёме делается;\n- **сроки** и порядок приёмки;\n- **оплату**: аванс, отсрочку, неустойку;\n- **реквизиты** и полномочия подписанта.',
    'Приложите файл договора, и я посмотрю его. Новый договор можно создать по шаблону в «Документах».',
  ].join('\n\n'),
  actions: [link('Открыть «Документы»', '/app/documents')],
});

/** Stands in for the model: it picks a script by the question's words and fills in real figures. */
export function answerTo(me: Me, question: string, fileName?: string): Answer {
  const taskTitle = /(?:создай|поставь) задачу:?\s+(.+)/i.exec(question)?.[1];
  if (taskTitle) {
    return {
      content: 'Подготовил задачу на вас. Проверьте и подтвердите.',
      actions: proposeTask(me, taskTitle),
    };
  }
  if (fileName) {
    return {
      content: `Я прочитал файл «${fileName}». Проверьте в нём суммы, сроки и реквизиты сторон.`,
      actions: proposeTask(me, `Проверить ${fileName}`),
    };
  }
  if (/расход|трат/i.test(question)) return expenses(me);
  if (/выручк|продаж|доход/i.test(question)) return revenue(me);
  if (/сегодня|задач/i.test(question)) return today(me);
  if (/договор/i.test(question)) return contract();
  return {
    content:
      'Я могу разобрать расходы, подсказать, как поднять выручку, собрать дела на сегодня или проверить договор. Чтобы поставить задачу, напишите: *создай задачу позвонить в банк*.',
    actions: [],
  };
}

import type * as api from '@/api/documentsApi';
import { badRequest } from '../../core/errors';
import { bodyOf, can, canSee, done, managersOnly, router, textOf } from '../../core/http';
import { operations } from '../money/records';
import { tasks } from '../tasks/records';
import { contentOf, type Document, documentAt, rewrite, versionsOf } from './records';
import { fillPlaceholders } from './requisites';

type Step = { hint: string; next: Partial<Record<Document['status'], string>> };

const WORKFLOW: Record<Document['status'], Step> = {
  draft: {
    hint: 'Проверьте текст и отправьте документ на согласование.',
    next: { review: 'На согласование' },
  },
  review: {
    hint: 'Документ ждёт согласования и подписи.',
    next: { signed: 'Подписать', draft: 'Вернуть в черновик' },
  },
  signed: {
    hint: 'Документ подписан: проследите за исполнением.',
    next: { executed: 'Отметить исполненным', archived: 'В архив' },
  },
  executed: { hint: 'Обязательства выполнены.', next: { archived: 'В архив' } },
  archived: { hint: 'Документ в архиве.', next: {} },
};

export const serviceRoutes = router();

serviceRoutes.get('/documents/:id/workflow-context', can('documents'), (c) => {
  const { company } = c.var.me;
  const document = documentAt(c);
  const { hint, next } = WORKFLOW[document.status] ?? WORKFLOW.draft;
  const task =
    tasks.of(company).get(document.taskId) ?? tasks.of(company).find('documentId', document.id);
  const operation = operations.of(company).get(document.operationId);
  return c.json<api.DocumentWorkflowContext>({
    nextStepHint: hint,
    allowedTransitions: Object.entries(next).map(([status, label]) => ({
      status: status as Document['status'],
      label,
    })),
    linkedTask: task && { id: task.id, title: task.title },
    linkedOperation: operation && {
      id: operation.id,
      type: operation.type,
      amount: operation.amount,
      currency: 'RUB',
    },
  });
});

serviceRoutes.get('/documents/:id/versions', can('documents'), (c) =>
  c.json<api.DocumentVersion[]>(
    versionsOf(documentAt(c), c.var.me)
      .map(({ id, version, createdAt }) => ({ id, version, createdAt }))
      .reverse(),
  ),
);

/** Without numbers it compares the last two versions. */
serviceRoutes.get('/documents/:id/versions/compare', can('documents'), (c) => {
  const all = versionsOf(documentAt(c), c.var.me);
  const rightVersion = Number(c.req.query('rightVersion') ?? all.length);
  const leftVersion = Number(c.req.query('leftVersion') ?? Math.max(1, rightVersion - 1));
  const [left, right] = [leftVersion, rightVersion].map((version) =>
    all[version - 1]?.content.split('\n').filter(Boolean),
  );
  if (!left || !right) throw badRequest('Такой версии нет.');
  return c.json({
    leftVersion,
    rightVersion,
    added: right.filter((line) => !left.includes(line)),
    removed: left.filter((line) => !right.includes(line)),
  });
});

serviceRoutes.post('/documents/:id/summary', canSee('documents'), managersOnly, (c) => {
  const document = documentAt(c);
  const beginning = contentOf(document).replace(/\s+/g, ' ').trim().slice(0, 160);
  if (!beginning) throw badRequest('В документе нет текста.');
  return c.json(`«${document.title}». Главное: ${beginning}…`);
});

const ANALYSES: Record<api.DocumentAnalysisMode, string> = {
  risk_summary: 'Риски: не ограничен размер неустойки, не описан порядок расторжения.',
  clause_check: 'Уточните «в разумный срок»: замените числом рабочих дней.',
  reminder_plan: 'Напомните об авансе за 3 дня до срока и о продлении за 30 дней.',
  next_actions: 'Согласуйте текст, получите подпись и выставьте счёт на аванс.',
};

serviceRoutes.post('/documents/:id/analyze', canSee('documents'), managersOnly, async (c) => {
  documentAt(c);
  const { mode = 'risk_summary', question } =
    await bodyOf<NonNullable<Parameters<typeof api.analyzeDocument>[1]>>(c);
  return c.json(question ? { mode, question, answer: ANALYSES[mode] } : ANALYSES[mode]);
});

serviceRoutes.post('/documents/:id/generate-ai-content', can('documents'), managersOnly, (c) => {
  const document = documentAt(c);
  const text = [
    '{{Юрлицо}} и {{Контрагент}} договорились о следующем.',
    `1. Предмет: ${textOf(document.payload.creationPrompt) || document.title}`,
    '2. Оплата производится в течение пяти рабочих дней после приёмки.',
    '3. Споры решаются переговорами, затем в арбитражном суде.',
  ];
  rewrite(document, fillPlaceholders(text.join('\n\n'), document, c.var.me), c.var.me);
  return done(c);
});

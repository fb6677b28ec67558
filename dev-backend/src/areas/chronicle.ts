import type { Area } from '../core/area';
import {
  type ChronicleEvent,
  chronicleEvents,
  chroniclePayload,
  tellingFields,
} from '../core/chronicle';
import { adminsOnly, type Ctx, router } from '../core/http';
import { newestFirst, pageOf } from '../core/lists';
import type { Me } from '../core/sessions';
import type { Stored } from '../core/store';
import type { Demo } from '../demo';
import { documents } from './documents';
import { operations } from './money/records';
import { projects } from './projects';
import { tasks } from './tasks/records';

/** The app has no words for these and shows them as they come. */
const IN_RUSSIAN: Record<string, string> = {
  project: 'Проект',
  deal: 'Сделка',
  cash_shift: 'Кассовая смена',
  cash_location: 'Касса',
  in_progress: 'В работе',
  waiting: 'Ждёт ответа',
};
const inRussian = (word: unknown) => IN_RUSSIAN[String(word)] ?? word;

function answer(c: Ctx, isMeant: (event: Stored<ChronicleEvent>) => boolean) {
  const { entityType, entityId, from, to } = c.req.query();
  const found = chronicleEvents
    .of(c.var.me.company)
    .all()
    .filter(
      (event) =>
        isMeant(event) &&
        (!entityType || event.entityType === entityType) &&
        (!entityId || event.entityId === entityId) &&
        (!from || event.createdAt >= from) &&
        (!to || event.createdAt <= to),
    )
    .sort(newestFirst);
  const { items, total } = pageOf(c, found);
  const shown = items.map(({ userId: _, updatedAt: __, entityType, payload, ...event }) => ({
    ...event,
    entityType: inRussian(entityType),
    payload: payload?.status ? { ...payload, status: inRussian(payload.status) } : payload,
  }));
  return c.json({ items: shown, total });
}

/** What somebody did, what was done to them, and what happened in their tasks. */
const tookPart = (event: ChronicleEvent, { user, company }: Me) =>
  event.userId === user.id ||
  event.entityId === user.id ||
  (event.entityType === 'task' &&
    (tasks.of(company).get(event.entityId)?.participants ?? []).some(
      ({ userId }) => userId === user.id,
    ));

const own = router();

own.get('/chronicle', adminsOnly, (c) => {
  const { userId } = c.req.query();
  return answer(c, (event) => !userId || event.userId === userId);
});

own.get('/chronicle/me', (c) => answer(c, (event) => tookPart(event, c.var.me)));

/** How the demo company came to what it has: its records tell when they were made, and by whom. */
function seedDemo({ company, user: owner, person }: Demo) {
  const accountant = person('Ольга Миронова').id;
  const tell = (
    entityType: string,
    action: string,
    userId: string | null | undefined,
    record: Stored<object>,
    createdAt = record.createdAt,
  ) => {
    // Today's records may be dated later than now.
    if (createdAt > new Date().toISOString()) return;
    const by = userId || owner.id;
    chronicleEvents.of(company).insert({
      entityType,
      entityId: record.id,
      action,
      userId: by,
      payload: chroniclePayload(by, tellingFields(record)),
      createdAt,
    });
  };

  for (const task of tasks.of(company).all()) {
    const by = (role: string) => task.participants.find((one) => one.role === role)?.userId;
    const asSet: typeof task = { ...task, status: 'new' };
    tell('task', 'created', by('creator'), asSet);
    if (task.status !== 'new') tell('task', 'updated', by('assignee'), task, task.updatedAt);
  }
  for (const operation of operations.of(company).all()) {
    tell('operation', 'created', operation.userId ?? accountant, operation);
  }
  for (const document of documents.of(company).all()) {
    tell('document', 'created', document.createdByUserId, document);
  }
  for (const project of projects.of(company).all()) {
    const begun = tasks
      .of(company)
      .where('projectId', project.id)
      .map((task) => task.createdAt);
    tell('project', 'created', owner.id, project, begun.sort()[0]);
  }
}

export const chronicleArea: Area = { routes: [own], seedDemo };

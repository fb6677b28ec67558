import { chronicleActionRu, chronicleEntityRu } from '@/format/chronicleLabels';
import { summarizeChroniclePayload } from './summarizeChroniclePayload';

const uuid = '3f2504e0-4f89-41d3-9a0c-0305e82c3301';

test.each([
  [chronicleEntityRu, 'task', 'Задача'],
  [chronicleEntityRu, 'TASK', 'TASK'],
  [chronicleEntityRu, ' stock_move ', 'stock move'],
  [chronicleEntityRu, 'constructor', 'constructor'],
  [chronicleEntityRu, undefined, 'Событие'],
  [chronicleActionRu, 'Email.Received', 'Входящее письмо'],
  [chronicleActionRu, 'Check  In', 'Приход'],
  [chronicleActionRu, 'ai_export_run', 'AI export run'],
  [chronicleActionRu, '  ', 'Действие'],
])('%p of %p is %p', (label, word, expected) => {
  expect(label(word)).toBe(expected);
});

const summaryOf = (payload: object | null) => summarizeChroniclePayload(payload) ?? '';
const localTime = (iso: string) => new Date(iso).toLocaleString('ru-RU');

test.each([
  [null, ''],
  [{}, ''],
  [{ companyId: 'c', taskId: 't', fileKey: 'f', parts: [1], more: { a: 1 }, none: null }, ''],
  [
    { companyId: 'c', dealId: uuid, amount: 1500.5, status: 'DONE' },
    'Сумма: 1500.5 · Статус: Выполнена',
  ],
  [{ a: 1, b: 2, c: 3, d: 4, e: 5 }, 'A: 1 · B: 2 · C: 3 · D: 4'],
  [{ isRead: true, createdBy: 'scheduler' }, 'Is read: да · Создано by: планировщик'],
  [{ comment: '', addresseeRole: '' }, 'Comment:  · Адресат (роль): —'],
  [{ format: 'pdf', updatedAt: 'скоро' }, 'Format: pdf · Обновлено at: скоро'],
  [
    { dueDate: '2026-05-14', paidAt: '2026-05-14T09:05:07.000Z' },
    `Due date: ${localTime('2026-05-14')} · Paid at: ${localTime('2026-05-14T09:05:07Z')}`,
  ],
  [
    { x: 'bulk_deleted', y: 'bulkDeleted', z: 'new' },
    'X: массово_удалено · Y: массово_удалено · Z: новый',
  ],
  [{ name: 'Ремонт new', type: 'ai_brief' }, 'Название: Ремонт new · Тип: AI brief'],
  [
    { type: 'idea', source: 'crm_contact', fileMime: 'a/b' },
    'Тип: Идея · Источник: Карточка лида · Тип файла: Файл',
  ],
])('%j is summarised as %p', (payload, expected) => {
  expect(summaryOf(payload)).toBe(expected);
});

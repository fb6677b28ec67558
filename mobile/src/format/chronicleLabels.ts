/*
 * Gives Russian labels for the entity types and actions of log entries. Both functions trim the
 * code, look it up through `labelOf` and otherwise show the code itself with spaces for
 * underscores, so a code that the tables lack can still be read. A blank code gives a general
 * word. They differ in strictness: an entity code has to match its key exactly, while an action is
 * first brought to lower case with underscores.
 */
import { labelOf, spaced } from './labelOf';

/**
 * The table has no annotation, so that its exact keys remain known to the compiler and can form
 * ChronicleEntity.
 */
const ENTITIES = {
  auth: 'Авторизация',
  user: 'Пользователь',
  company: 'Компания',
  legal_entity: 'Юрлицо',
  task: 'Задача',
  document: 'Документ',
  document_template: 'Шаблон документа',
  document_template_version: 'Версия шаблона',
  document_version: 'Версия документа',
  operation: 'Операция',
  account: 'Счёт или касса',
  expense_income_item: 'Статья доходов/расходов',
  counterparty: 'Контрагент',
  plan: 'Финансовый план',
  appeal: 'Обращение',
  employee_profile: 'Профиль сотрудника',
  time_log: 'Табель',
  org_chart_edge: 'Оргструктура',
  document_acknowledgement: 'Подтверждение документа',
  employee_target: 'Цель сотрудника',
  employee_target_fact: 'Факт по цели',
  evaluation_setting: 'Настройки оценки',
  evaluation_event: 'Событие оценки',
  ai_signal: 'Сигнал AI',
  ai_conversation: 'Диалог AI',
  advisor_conversation: 'Диалог с Tavrix',
  crm_contact: 'Клиент CRM',
  commercial_proposal: 'Коммерческое предложение',
  outbound_email: 'Исходящее письмо',
  training_material: 'Материал обучения',
  training_section: 'Раздел обучения',
  deal: 'Сделка',
  project: 'Проект',
  presentation: 'Презентация',
  shipment: 'Отгрузка',
  product: 'Товар',
  warehouse: 'Склад',
  cash_location: 'Кассовая точка',
  cash_shift: 'Кассовая смена',
};

export type ChronicleEntity = keyof typeof ENTITIES;

/**
 * Keys have to be in lower case and without spaces, since the lookup rewrites the action that way;
 * a key in another form would never be found. Dots are left alone, so 'email.sent' matches as it
 * is. Pairs such as create and created share one label.
 */
const ACTIONS: Record<string, string> = {
  login: 'Вход в систему',
  logout: 'Выход',
  register: 'Регистрация',
  self_register: 'Регистрация компании',
  refresh_rotated: 'Обновлён токен доступа',
  file_attached: 'Файл прикреплён',
  create: 'Создание',
  created: 'Создание',
  update: 'Изменение',
  updated: 'Изменение',
  delete: 'Удаление',
  deleted: 'Удаление',
  archived: 'Архивирование',
  acknowledge: 'Подтверждение',
  resolve: 'Закрытие',
  closed: 'Закрытие',
  check_in: 'Приход',
  check_out: 'Уход',
  import: 'Импорт',
  export: 'Экспорт',
  analysis_requested: 'Запрошен анализ',
  ai_chat_user_message: 'Сообщение пользователя в чате AI',
  ai_chat_assistant_message: 'Ответ ассистента в чате AI',
  advisor_user_message: 'Сообщение пользователя',
  advisor_assistant_message: 'Ответ Tavrix',
  advisor_user_message_with_file: 'Сообщение с файлом',
  advisor_file_uploaded: 'Файл загружен в чат',
  advisor_conversation_deleted: 'Диалог удалён',
  advisor_message_soft_deleted: 'Сообщение скрыто',
  advisor_action_applied: 'Действие из чата применено',
  bulk_deleted_ai: 'Массовое удаление (AI)',
  created_by_scheduler: 'Создано планировщиком',
  stage_changed: 'Смена этапа воронки',
  deal_linked: 'Сделка привязана',
  deal_unlinked: 'Сделка отвязана',
  counterparty_linked: 'Контрагент привязан',
  project_linked: 'Проект привязан',
  comment_added: 'Комментарий добавлен',
  comment_deleted: 'Комментарий удалён',
  'proposal.created': 'Коммерческое предложение создано',
  'proposal.sent': 'Коммерческое предложение отправлено',
  'proposal.cancelled': 'Коммерческое предложение отменено',
  'email.sent': 'Письмо отправлено',
  'email.failed': 'Ошибка отправки письма',
  'email.received': 'Входящее письмо',
  'training.material.published': 'Материал опубликован',
  'training.material.acknowledged': 'Материал подтверждён',
};

/**
 * Only the whole word changes: 'ai report' becomes 'AI report' and 'email' stays. An underscore
 * counts as part of a word, so 'ai_report' would not match; underscores have to be replaced first,
 * as `chronicleActionRu` does.
 */
export const withAiInCapitals = (text: string) => text.replace(/\bai\b/gi, 'AI');

/**
 * 'cash_shift' gives 'Кассовая смена', the unknown 'price_list' gives 'price list', and null or
 * blanks give 'Событие'.
 */
export function chronicleEntityRu(entityType?: string | null): string {
  const type = entityType?.trim() ?? '';
  return type ? labelOf(ENTITIES, type, spaced(type)) : 'Событие';
}

export function chronicleActionRu(action?: string | null): string {
  const word = action?.trim() ?? '';
  if (!word) return 'Действие';
  // 'Stage Changed' becomes 'stage_changed' and finds its label.
  const known = word.toLowerCase().replace(/\s+/g, '_');
  // The fallback starts from the trimmed word and not from the lowered one, so an unknown
  // 'Ai_Reply' is shown as 'AI Reply' with its capitals kept.
  return labelOf(ACTIONS, known, withAiInCapitals(spaced(word)));
}

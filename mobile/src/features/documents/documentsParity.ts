// How this page relates to the web app's documents page. Nothing reads it at run time.

export const DOCUMENTS_WEB_QUERY_TO_MOBILE = [
  ['open', 'open', 'DocumentsOpenParam incl. leads-registry'],
  ['counterpartyId', 'counterpartyId', 'С open=deals-registry / doc-registry-counterparty'],
  ['projectId', 'projectId', 'Открывает создание документа с проектом'],
  ['highlight', 'highlightDocId', 'На вебе highlight=, на mobile highlightDocId'],
  ['cpEdit', 'cpEdit', 'Редактирование контрагента'],
  [
    '(shell)',
    'showDirectoriesQuickMenu',
    'Нет прямого аналога в URL веба; mobile — из меню «Справочники»',
  ],
].map(([webKey, mobileField, notes]) => ({ webKey, mobileField, notes }));

export const DOCUMENTS_WEB_MUTATION_AUDIT_NOTE =
  'The parity gaps that the earlier audit listed are closed on this side.';
export const DOCUMENTS_PARITY_CRITERIA_VERSION = '2026-05-10';
export const DOCUMENTS_WEB_PAGE_PATH = 'web/src/pages/DocumentsPage.tsx';
export const DOCUMENTS_MOBILE_HOOK_PATH = 'mobile/src/features/documents/useDocumentsPageState.ts';
export const DOCUMENTS_PARITY_DEFINITION =
  'Паритет с веб-страницей документов: у каждого основного запроса и изменения, у создания, правки, процесса, копий, реквизитов, сделок и контрагентов есть аналог; внешнее сходство не требуется.';
export const DOCUMENTS_PARITY_AUTOMATED_REGRESSION = 'npm test -- e2e documents';

export const DOCUMENTS_PARITY_SCENARIO_CHECKLIST = [
  'Реестр: области, жизненный цикл, фильтры',
  'Реестр: поиск, истекающие, копия на контрагента',
  'Создание: шаблон и AI',
  'Создание: кадровый документ',
  'Создание: образцы и тело договора',
  'Редактор: поля и связи',
  'Редактор: экспорт и вложения',
  'Редактор: процесс, AI, версии, реквизиты',
  'Контрагенты',
  'Сделки',
  'Шаблоны',
  'Сотрудники и номенклатура',
  'Реестр лидов',
];

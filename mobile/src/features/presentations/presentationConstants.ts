import type {
  PresentationStatus,
  PresentationType,
  PresentationUsageMode,
} from '@/api/presentationsApi';
import type { PillTone } from '@/components/display/Pill';
import { labelOptions } from '@/components/fields/namedOptions';

export const LIST_PAGE_SIZE = 20;

export const PRESENTATION_STATUS_RU: Record<PresentationStatus, string> = {
  draft: 'Черновик',
  briefing: 'Бриф',
  materials: 'Материалы',
  ready_for_structure: 'Готово к структуре',
  structure_review: 'Проверка структуры',
  design: 'Дизайн',
  generating: 'Генерация',
  ready: 'Готово',
  failed: 'Ошибка генерации',
  archived: 'В архиве',
};

export const PRESENTATION_STATUS_FILTER = [
  { id: '', label: 'Все статусы' },
  ...labelOptions(PRESENTATION_STATUS_RU),
];

export function statusTone(status: string): PillTone {
  if (status === 'ready') return 'good';
  if (status === 'failed') return 'bad';
  if (status === 'generating') return 'warning';
  return status === 'draft' || status === 'archived' ? 'neutral' : 'accent';
}

type Term<Key> = { key: Key; label: string };

export const PRESENTATION_TYPES: Term<PresentationType>[] = [
  { key: 'project_defense', label: 'Защита проекта' },
  { key: 'product_service', label: 'Продукт / услуга' },
  { key: 'commercial_offer', label: 'КП / продажа' },
  { key: 'management_report', label: 'Управленческий отчёт' },
  { key: 'strategic', label: 'Стратегическая' },
  { key: 'investor_partner', label: 'Инвестор / партнёр' },
  { key: 'training_info', label: 'Обучающая' },
  { key: 'tender', label: 'Тендер' },
  { key: 'case_study', label: 'Кейс' },
  { key: 'other', label: 'Другое' },
];

export const PRESENTATION_USAGES: Term<PresentationUsageMode>[] = [
  { key: 'STAGE', label: 'Сцена' },
  { key: 'MEETING', label: 'Встреча' },
  { key: 'ONLINE', label: 'Онлайн' },
  { key: 'EMAIL', label: 'Email' },
  { key: 'DOCUMENT', label: 'Документ' },
];

const labelIn = (terms: Term<string>[], value: string | null | undefined) =>
  terms.find(({ key }) => key === value)?.label ?? value ?? '—';

export const labelForType = (type?: string | null) => labelIn(PRESENTATION_TYPES, type);
export const labelForUsage = (usage?: string | null) => labelIn(PRESENTATION_USAGES, usage);

export type PresentationWizardStep = 1 | 2 | 3 | 4 | 5 | 6;

export const WIZARD_STEPS: { id: PresentationWizardStep; label: string }[] = [
  { id: 1, label: 'Бриф' },
  { id: 2, label: 'Материалы' },
  { id: 3, label: 'Структура' },
  { id: 4, label: 'Дизайн' },
  { id: 5, label: 'Генерация' },
  { id: 6, label: 'Результат' },
];

const STEP_OF_STATUS = new Map<unknown, PresentationWizardStep>([
  ['materials', 2],
  ['ready_for_structure', 3],
  ['structure_review', 3],
  ['design', 4],
  ['generating', 5],
  ['failed', 5],
  ['ready', 6],
]);

export const initialWizardStep = (status?: string | null) => STEP_OF_STATUS.get(status) ?? 1;

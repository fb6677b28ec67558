import { trimmedText } from '@/format/looseValues';

export type UsageMode = 'full' | 'money_only' | 'people_focus';

/** The settings of a company. Unknown keys are sent back unchanged. */
export type CompanySettings = {
  usageMode?: UsageMode;
  defaultLegalEntityId?: string | null;
  trainingModuleEnabled?: boolean;
  integration?: { llmCategorizationEnabled?: boolean; [key: string]: unknown };
  demoMode?: boolean;
  [key: string]: unknown;
};

type Settings = CompanySettings | null | undefined;

export function getUsageMode(settings: Settings): UsageMode {
  const mode = settings?.usageMode;
  return mode === 'money_only' || mode === 'people_focus' ? mode : 'full';
}

export function usageModeDescription(mode: UsageMode): string {
  if (mode === 'money_only') {
    return 'Только учёт денег — упрощённый дашборд без план/факт; в «Деньгах» без редактирования плана; задачи и «Кадры» скрыты в меню.';
  }
  if (mode === 'people_focus') {
    return 'Управление кадрами — раздел «Деньги» скрыт в меню и на дашборде.';
  }
  return 'Полный контур — деньги, задачи, кадры, документы.';
}

export const getTrainingModuleEnabled = (settings: Settings) =>
  settings?.trainingModuleEnabled === true;

export function getDefaultLegalEntityId(settings: Settings): string {
  const id: unknown = settings?.defaultLegalEntityId;
  return trimmedText(id);
}

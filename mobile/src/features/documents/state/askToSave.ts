import { systemAlert } from '@/toast/systemAlert';

/** Files, copies and templates are made of what is stored, which must be what the user has typed. */
export const askToSave = (saveAndRun: () => Promise<unknown>) =>
  systemAlert('Есть несохранённые правки', 'Сохранить их, чтобы они вошли в результат?', [
    { text: 'Отмена', style: 'cancel' },
    // The action has reported a failure.
    { text: 'Сохранить и продолжить', onPress: () => void saveAndRun().catch(() => {}) },
  ]);

import { systemAlert } from '@/components/modals/systemAlert';

/** One tap too many, as of a back button meant for the keyboard, must not cost the typed text. */
export const askToDiscard = (onDiscard: () => void) =>
  systemAlert('Закрыть без сохранения?', 'Несохранённые правки будут потеряны.', [
    { text: 'Остаться', style: 'cancel' },
    { text: 'Не сохранять', style: 'destructive', onPress: onDiscard },
  ]);

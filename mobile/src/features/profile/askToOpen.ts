import { systemAlert } from '@/toast/systemAlert';

export const askToOpen = (title: string, sectionName: string, onOpen: () => void) =>
  systemAlert(title, `Открыть раздел «${sectionName}»?`, [
    { text: 'Отмена', style: 'cancel' },
    { text: 'Открыть', onPress: onOpen },
  ]);

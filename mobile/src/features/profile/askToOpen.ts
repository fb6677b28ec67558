import { systemAlert } from '@/components/modals/systemAlert';

export const askToOpen = (title: string, sectionName: string, onOpen: () => void) =>
  systemAlert(title, `Открыть раздел «${sectionName}»?`, [
    { text: 'Отмена', style: 'cancel' },
    { text: 'Открыть', onPress: onOpen },
  ]);

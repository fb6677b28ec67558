import { systemAlert } from '@/components/modals/systemAlert';

export const alertDone = (text: string) => systemAlert('Готово', text);

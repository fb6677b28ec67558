import { systemAlert } from '@/components/modals/systemAlert';
import { ownMessage } from '@/lib/errorTexts';

/** The options of every action on proposals. */
export const ALERT_FAILURE = { report: 'alert', errorText: ownMessage } as const;

export const alertDone = (text: string) => systemAlert('Готово', text);

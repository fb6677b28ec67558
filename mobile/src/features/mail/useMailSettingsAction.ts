import { alertDone } from '@/components/modals/systemAlert';
import { AS_ALERT } from '@/lib/errorTexts';
import { useAction } from '@/lib/useAction';

/** A save or a connection test. `run` returns the text of the alert that reports its success. */
export const useMailSettingsAction = (run: () => Promise<string>, keptAs?: string) =>
  useAction(async () => alertDone(await run()), { ...AS_ALERT, keptAs });

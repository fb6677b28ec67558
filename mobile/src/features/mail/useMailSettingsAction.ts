import { alertDone } from '@/components/modals/systemAlert';
import { useAction } from '@/data/useAction';
import { AS_ALERT } from '@/lib/errorTexts';

/** A save or a connection test. `run` returns the text of the alert that reports its success. */
export const useMailSettingsAction = (run: () => Promise<string>, keptAs?: string) =>
  useAction(async () => alertDone(await run()), { ...AS_ALERT, keptAs });

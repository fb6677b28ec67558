import { type ActionOptions, useAction } from '@/data/useAction';
import { AS_ALERT } from '@/lib/errorTexts';
import { alertDone } from '@/toast/systemAlert';

/** A save or a connection test. `run` returns the text of the alert that reports its success. */
export const useMailSettingsAction = (
  run: () => Promise<string>,
  options?: Pick<ActionOptions<void>, 'record' | 'refetches'>,
) => useAction(async () => alertDone(await run()), { ...AS_ALERT, ...options });

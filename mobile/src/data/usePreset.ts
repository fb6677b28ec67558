import { useIsMounted } from '@/lib/useIsMounted';
import type { RecordName } from './keyFamilies';
import { type Leaving, leaveForm } from './leaveForm';
import type { Form } from './useRecordForm';
import { afterWrites } from './writes';

/**
 * For a link that opens a create form with a choice made, as from a project's card. The form may
 * still be locked by the last creation. One that has failed is there again and was not meant for this
 * choice, so its text is asked about.
 */
export function usePreset<Fields>(record: RecordName, form: Form<Fields>, typed: Leaving) {
  const isOpen = useIsMounted();
  const preset = async (choice: Partial<Fields>): Promise<void> => {
    const choose = () => {
      // Once this screen is closed, the next one has the form, and perhaps a link of its own.
      if (isOpen()) leaveForm(typed, () => form.set(choice));
    };
    const isLocked = form.store.getState().sending !== null || form.isQueued();
    return isLocked ? afterWrites(record).then(choose, () => preset(choice)) : choose();
  };
  return preset;
}

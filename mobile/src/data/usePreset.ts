import { useIsMounted } from '@/lib/useIsMounted';
import type { RecordName } from './keyFamilies';
import { type Leaving, leaveForm } from './leaveForm';
import type { Form } from './useRecordForm';
import { afterWrites } from './writes';

/**
 * For a link that opens a create form with a choice made, as from a project's card. The form may hold
 * a record that has failed and was not meant for this choice, so its text is asked about.
 */
export function usePreset<Fields>(record: RecordName, form: Form<Fields>, typed: Leaving) {
  const isOpen = useIsMounted();
  const preset = async (choice: Partial<Fields>): Promise<void> => {
    const isLocked = form.store.getState().sending !== null || form.isQueued();
    if (!isLocked) return leaveForm(typed, () => form.set(choice));
    const choose = () => {
      // Once this screen is closed, the next one has the form, and perhaps a link of its own. If the
      // creation has failed, its text stays: the user may be elsewhere, and would be asked there.
      if (isOpen() && !typed.hasUnsent()) form.set(choice);
    };
    return afterWrites(record).then(choose, () => preset(choice));
  };
  return preset;
}

import type { ModuleAccessMap } from '@/access/moduleAccess';
import { ModuleAccessEditorMobile } from '@/components/access/ModuleAccessEditorMobile';
import { type Form, useFormLocked, useFormValue } from '@/data/useRecordForm';

type RightsEditorProps<Fields> = {
  form: Form<Fields>;
  name: keyof Fields;
  readOnlyWrites: boolean;
  disabled?: boolean;
};

/** The rights grid, bound to one field of a form. */
export function RightsEditor<Fields>({
  form,
  name,
  readOnlyWrites,
  disabled,
}: RightsEditorProps<Fields>) {
  const isLocked = useFormLocked(form);
  return (
    <ModuleAccessEditorMobile
      value={useFormValue(form, name) as ModuleAccessMap}
      onChange={(rights) => form.set({ [name]: rights } as Partial<Fields>)}
      readOnlyWrites={readOnlyWrites}
      disabled={disabled || isLocked}
    />
  );
}

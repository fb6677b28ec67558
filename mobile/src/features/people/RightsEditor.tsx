import type { ModuleAccessMap } from '@/access/moduleAccess';
import { ModuleAccessEditorMobile } from '@/components/access/ModuleAccessEditorMobile';
import { type Form, useFormValue } from '@/data/useRecordForm';

type RightsEditorProps<Fields> = {
  form: Form<Fields>;
  name: keyof Fields;
  readOnlyWrites: boolean;
};

/** The rights grid, bound to one field of a form. */
export function RightsEditor<Fields>({ form, name, readOnlyWrites }: RightsEditorProps<Fields>) {
  return (
    <ModuleAccessEditorMobile
      value={useFormValue(form, name) as ModuleAccessMap}
      onChange={(rights) => form.set({ [name]: rights } as Partial<Fields>)}
      readOnlyWrites={readOnlyWrites}
    />
  );
}

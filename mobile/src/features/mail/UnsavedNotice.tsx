import { Notice } from '@/components/display/Notice';
import { type Form, useFormChanged } from '@/data/useRecordForm';

/** Under the connection tests: the server tests what it has stored, not what is typed. */
export const UnsavedNotice = <Fields extends object>({ form }: { form: Form<Fields> }) =>
  useFormChanged(form) && (
    <Notice
      tone="warning"
      text="Тест проверит сохранённые настройки. Сначала сохраните изменения."
    />
  );

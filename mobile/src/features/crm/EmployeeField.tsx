import { SelectField } from '@/components/fields/SelectField';
import type { CrmEmployees } from './state/useCrmEmployees';

type EmployeeFieldProps = {
  s: CrmEmployees;
  caption: string;
  /** The title of the picker. */
  title?: string;
  value: string;
  onSelect: (userId: string) => void;
  emptyText?: string;
  disabled?: boolean;
};

export function EmployeeField({
  s: { employeeOptions, employeesQ },
  title = 'Выбор сотрудника',
  emptyText = 'Не выбран',
  ...field
}: EmployeeFieldProps) {
  const unlisted = employeesQ.isLoading ? 'Загрузка…' : 'Сотрудник';
  const name = employeeOptions.find(({ id }) => id === field.value)?.label ?? unlisted;
  return (
    <SelectField
      {...field}
      title={title}
      display={field.value ? name : emptyText}
      options={[{ id: '', label: 'Не выбран' }, ...employeeOptions]}
      query={employeesQ}
    />
  );
}

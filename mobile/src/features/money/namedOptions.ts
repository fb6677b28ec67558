import type { PickerOption } from '../../components/TasksPickerModal';

export const NONE: PickerOption = { id: '', label: '—' };

export const namedOptions = (records: readonly { id: string; name: string }[]): PickerOption[] =>
  records.map(({ id, name }) => ({ id, label: name }));

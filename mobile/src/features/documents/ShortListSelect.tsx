import { SelectField } from '@/components/fields/SelectField';
import { type Form, useFormValue } from '@/data/useRecordForm';
import { type Named, optionsOf } from './documentOptions';
import type { Directory } from './state/useDocumentsContext';

type Props<Name extends string, Fields> = {
  form: Form<Fields>;
  name: Name;
  caption: string;
  list: Directory<Named>;
  /** How many records are offered, from the first. */
  limit: number;
  /** The last choice, which clears the field. */
  noneLabel?: string;
  /** For a stored link: it stays, and shows as its id, when the list lacks it. */
  keepsUnlisted?: boolean;
  disabled?: boolean;
};

/** Chooses among the first records of a list, and still names a chosen one beyond them. */
export function ShortListSelect<Name extends string, Fields extends Record<Name, string>>({
  form,
  name,
  caption,
  list,
  limit,
  noneLabel,
  keepsUnlisted,
  disabled,
}: Props<Name, Fields>) {
  const value: string = useFormValue(form, name);
  const chosen = list.items.find(({ id }) => id === value);
  const options = optionsOf(list.items.slice(0, limit));
  return (
    <SelectField
      caption={caption}
      value={value}
      display={chosen?.name || ((chosen || keepsUnlisted) && value) || noneLabel || ''}
      options={noneLabel ? [...options, { id: '', label: noneLabel }] : options}
      query={list.query}
      disabled={disabled}
      onSelect={(id) => form.set({ [name]: id } as Partial<Fields>)}
    />
  );
}

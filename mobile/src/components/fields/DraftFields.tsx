import type { ComponentProps } from 'react';
import { MobileDateField, MobileDateTimeField, MobileTimeField } from '@/components/dateTimeFields';
import { formatMoneyInput } from '@/format/moneyInput';
import { type Drafts, useDraft } from '@/lib/drafts';
import { Field } from './Field';
import { SelectField } from './SelectField';

type Draft<Fields> = {
  drafts: Drafts<Fields>;
  name: {
    [Name in keyof Fields]: Fields[Name] extends string | undefined ? Name : never;
  }[keyof Fields];
  /** Shown until the user changes it: what the server holds. */
  saved?: string;
};

function useTextDraft<Fields>({ drafts, name, saved = '' }: Draft<Fields>) {
  const value = useDraft(drafts, name) as string | undefined;
  const set = (next: string) => drafts.setState({ [name]: next } as Partial<Fields>);
  return { value: value ?? saved, set };
}

/** A `Field` over one text of a form: a keystroke redraws this field and nothing else. */
export function DraftField<Fields>({
  drafts,
  name,
  saved,
  ...field
}: Draft<Fields> & Omit<ComponentProps<typeof Field>, 'value' | 'onChangeText'>) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return <Field {...field} value={value} onChangeText={set} />;
}

/** An amount of money, grouped while it is typed. */
export function DraftMoney<Fields>({
  drafts,
  name,
  saved,
  ...field
}: Draft<Fields> & Omit<ComponentProps<typeof Field>, 'value' | 'onChangeText'>) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return (
    <Field
      keyboardType="decimal-pad"
      {...field}
      value={value}
      onChangeText={(text) => set(formatMoneyInput(text))}
    />
  );
}

/** A `SelectField` over one choice of a form. */
export function DraftSelect<Fields>({
  drafts,
  name,
  saved,
  onSelect,
  ...field
}: Draft<Fields> &
  Omit<ComponentProps<typeof SelectField>, 'value' | 'onSelect'> & {
    /** Where a choice changes more than its own field. */
    onSelect?: (id: string) => void;
  }) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return <SelectField {...field} value={value} onSelect={onSelect ?? set} />;
}

export function DraftDate<Fields>({
  drafts,
  name,
  saved,
  ...field
}: Draft<Fields> & Omit<ComponentProps<typeof MobileDateField>, 'value' | 'onChange'>) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return <MobileDateField {...field} value={value} onChange={set} />;
}

export function DraftTime<Fields>({
  drafts,
  name,
  saved,
  ...field
}: Draft<Fields> & Omit<ComponentProps<typeof MobileTimeField>, 'value' | 'onChange'>) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return <MobileTimeField {...field} value={value} onChange={set} />;
}

export function DraftDateTime<Fields>({
  drafts,
  name,
  saved,
  ...field
}: Draft<Fields> & Omit<ComponentProps<typeof MobileDateTimeField>, 'value' | 'onChange'>) {
  const { value, set } = useTextDraft({ drafts, name, saved });
  return <MobileDateTimeField {...field} value={value} onChange={set} />;
}

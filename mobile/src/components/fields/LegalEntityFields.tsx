import type { LegalEntityChoice } from '@/data/useLegalEntityChoice';
import { SelectField } from './SelectField';

type Props = {
  choice: LegalEntityChoice;
  caption: string;
  title?: string;
  disabled?: boolean;
};

export function LegalEntityFilter({ choice, allLabel, ...texts }: Props & { allLabel: string }) {
  return (
    <SelectField
      {...texts}
      value={choice.filterId}
      display={choice.filterId ? choice.nameOf(choice.filterId) : allLabel}
      options={[{ id: '', label: allLabel }, ...choice.options]}
      query={choice.query}
      onSelect={choice.setFilterId}
    />
  );
}

export function LegalEntitySelect({ choice, ...texts }: Props) {
  return (
    <SelectField
      {...texts}
      value={choice.chosenId}
      display={choice.nameOf(choice.chosenId)}
      options={choice.options}
      query={choice.query}
      onSelect={choice.choose}
    />
  );
}

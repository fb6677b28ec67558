import { useState } from 'react';
import { existingLegalEntityId, useLegalEntities } from './directories';
import { useFirstChoice } from './useFirstChoice';
import { type Form, useFormValue } from './useRecordForm';

export type LegalEntityChoice = ReturnType<typeof useLegalEntityChoice>;

/**
 * For a list of connections: the legal entity that filters it, and the one for a new connection,
 * which `form` creates. Its `legalEntityId` is empty until the user has chosen one.
 */
export function useLegalEntityChoice<Fields extends { legalEntityId: string }>(
  form: Form<Fields>,
  enabled = true,
) {
  const legalEntities = useLegalEntities(enabled);
  const { items, query } = legalEntities;
  const [wantedFilterId, setFilterId] = useState('');
  const wantedId = useFormValue(form, 'legalEntityId');
  const options = items
    .filter(({ id }) => id)
    .map(({ id, name }) => ({ id, label: name?.trim() || id }));

  const chosenId = useFirstChoice(options, wantedId)?.id ?? '';

  const nameOf = (id: string | null | undefined) =>
    options.find((option) => option.id === id)?.label ?? (id || '—');

  const filterId = existingLegalEntityId(wantedFilterId, legalEntities);
  return {
    query,
    options,
    nameOf,
    filterId,
    setFilterId,
    /** For a creation: a filter by another legal entity would hide the new connection. */
    showChosen: () => {
      if (filterId) setFilterId(chosenId);
    },
    chosenId,
    choose: (legalEntityId: string) => form.set({ legalEntityId } as Partial<Fields>),
  };
}

import { useState } from 'react';
import { existingLegalEntityId, useLegalEntities } from './directories';

export type LegalEntityChoice = ReturnType<typeof useLegalEntityChoice>;

/** For a list of connections: the legal entity that filters it, and the one for a new connection. */
export function useLegalEntityChoice(enabled = true) {
  const legalEntities = useLegalEntities(enabled);
  const { items, query } = legalEntities;
  const [wantedFilterId, setFilterId] = useState('');
  const [wantedId, choose] = useState('');
  const options = items
    .filter(({ id }) => id)
    .map(({ id, name }) => ({ id, label: name?.trim() || id }));

  // The first one is remembered, so that a refetch in another order doesn't change the form.
  const chosenId = (options.find(({ id }) => id === wantedId) ?? options[0])?.id ?? '';
  if (chosenId && chosenId !== wantedId) choose(chosenId);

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
    choose: (id: string) => choose(id),
  };
}

import { useState } from 'react';

/**
 * The automatic choice of a list: its first entry. It stays when a refetch puts another entry first,
 * so the form doesn't change under the user's hands.
 */
export function useFirstChoice<T extends { id: string }>(list: readonly T[]) {
  const [id, setId] = useState('');
  const choice = list.find((entry) => entry.id === id) ?? list[0];
  if (choice && choice.id !== id) setId(choice.id);
  return choice;
}

import { ChangedMeanwhileError } from '@/data/layOver';
import type { useOpenForm } from '@/data/useOpenForm';
import { isNotFound } from '@/lib/isNotFound';

const NOTHING_LEFT = { getChanges: () => ({}) };

/**
 * For a refused save: a record that a colleague has deleted takes the row with its form along, and
 * leaving the screen must not ask about text that is out of sight. A form that the user has opened
 * since stays.
 */
export const closeIfGone =
  (closeSaved: ReturnType<typeof useOpenForm>['closeSaved']) =>
  (failure: unknown): never => {
    if (isNotFound(failure) || failure instanceof ChangedMeanwhileError) closeSaved(NOTHING_LEFT);
    throw failure;
  };

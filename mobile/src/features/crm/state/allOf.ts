import type { Leaving } from '@/data/leaveForm';

/** Several forms that close together, with one question for all of them. */
export const allOf = (forms: () => readonly Leaving[]): Leaving => ({
  hasUnsent: () => forms().some((form) => form.hasUnsent()),
  reset: () => {
    for (const form of forms()) form.reset();
  },
});

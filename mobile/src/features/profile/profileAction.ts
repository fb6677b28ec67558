import { reasonOr } from '@/lib/errorTexts';

/**
 * Options of `useAction`: the button waits for the lists that show what was done, and a failure is an
 * alert with the reason below `text`.
 */
export const profileAction = (text: string) =>
  ({
    waitsForRefetch: true,
    report: 'alert',
    errorText: (error: unknown) => [text, reasonOr('')(error)].filter(Boolean).join('\n'),
  }) as const;

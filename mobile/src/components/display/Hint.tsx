import type { ReactNode } from 'react';
import { AppText } from './AppText';

/** A muted line of explanation, or the second line of a row. */
export const Hint = ({ children }: { children: ReactNode }) => (
  <AppText kind="second" tone="textMuted">
    {children}
  </AppText>
);

import type { ReactNode } from 'react';
import { AppText } from './AppText';

type HintProps = {
  /** It stands on the page itself, not on a card, where the muted colour can't be read well. */
  onPage?: boolean;
  children: ReactNode;
};

/** A muted line of explanation, or the second line of a row. */
export const Hint = ({ onPage, children }: HintProps) => (
  <AppText kind="second" tone={onPage ? 'textSecondary' : 'textMuted'}>
    {children}
  </AppText>
);

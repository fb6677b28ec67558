import { memo, type ReactNode } from 'react';

type BehindModalProps = { isOpen: boolean; children: ReactNode };

/**
 * Around a page that a full-screen modal covers: it doesn't re-render until the modal closes. Only
 * worth it where modal and page share their state.
 */
export const BehindModal = memo(
  ({ children }: BehindModalProps) => children,
  (_, next) => next.isOpen,
);

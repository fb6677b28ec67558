import type { ReactNode } from 'react';

/**
 * Siblings that count as one. On every change React looks at each sibling along the whole way to it,
 * so this makes typing cheaper when it is put around what lies beside a form or a screen.
 */
export const Group = ({ children }: { children: ReactNode }) => children;

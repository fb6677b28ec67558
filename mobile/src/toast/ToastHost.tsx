import type { ReactNode } from 'react';

/** Holds the toast's place among the providers; `ToastOverlayModal` renders it. */
export const ToastHost = ({ children }: { children: ReactNode }) => children;

import type { ReactNode } from 'react';

/** Holds the toast's place among the providers; `ToastOverlayModal` does the drawing. */
export const ToastHost = ({ children }: { children: ReactNode }) => children;

import type { ScreenLayerProps } from './ScreenLayer';

type Phone = typeof import('./ScreenLayer');

// Under a screen of any other kind the stack sets `display: none`. A list would then measure its
// rows as zero high and mount them all.
export const SCREEN_PRESENTATION: Phone['SCREEN_PRESENTATION'] = 'transparentModal';

export const ScreenLayer: Phone['ScreenLayer'] = ({ isCovered, children }: ScreenLayerProps) => (
  <div style={{ ...FILL, contentVisibility: isCovered ? 'hidden' : 'visible' }}>{children}</div>
);

const FILL = { flex: 1, minHeight: 0, display: 'flex', flexDirection: 'column' } as const;

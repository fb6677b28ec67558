import { Pill, type PillTone } from '@/components/display/Pill';
import type { StatusColor } from './integrationLabels';

const TONES: Record<StatusColor, PillTone> = {
  brand600: 'accent',
  warningText: 'warning',
  dangerText: 'bad',
  textMuted: 'neutral',
  textSecondary: 'neutral',
};

export const StatusPill = ({ text, color }: { text: string; color: StatusColor }) => (
  <Pill text={text} tone={TONES[color]} />
);

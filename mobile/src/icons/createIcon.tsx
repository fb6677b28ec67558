import { renderIcon } from './renderIcon';
import { type IconData, strokeOf } from './strokeOf';

type IconProps = { size?: number; color?: string; strokeWidth?: number; fill?: string };

/**
 * Replaces Lucide's own factory (see metro.config.js), which makes a component
 * and a view for each shape of an icon, which took longer than all the rest of a list's row.
 */
export default function createIcon(icon: IconData) {
  const path = strokeOf(icon);
  const render = ({ size = 24, color = 'black', strokeWidth = 2, fill = 'none' }: IconProps) =>
    renderIcon({ path, boxSize: icon.size, size, color, strokeWidth, fill });
  return Object.assign(render, { displayName: icon.name });
}

import { Path, Svg } from './shapes';
import { type IconData, strokeOf } from './strokeOf';

type IconProps = { size?: number; color?: string; strokeWidth?: number; fill?: string };

/**
 * Replaces Lucide's own factory (see metro.config.js), which makes a component
 * and a view for each shape of an icon, which took longer than all the rest of a list's row.
 */
export default function createIcon(icon: IconData) {
  const stroke = strokeOf(icon);
  const viewBox = `0 0 ${icon.size} ${icon.size}`;
  const render = ({ size = 24, color = 'black', strokeWidth = 2, fill = 'none' }: IconProps) => (
    <Svg
      width={size}
      height={size}
      viewBox={viewBox}
      fill={fill}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      style={UNSHRUNK}
    >
      <Path d={stroke} />
    </Svg>
  );
  return Object.assign(render, { displayName: icon.name });
}

const UNSHRUNK = { flexShrink: 0 };

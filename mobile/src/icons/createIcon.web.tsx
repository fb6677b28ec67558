import type { IconProps } from './createIcon';
import { type IconData, strokeOf } from './strokeOf';

/** The same on the page itself. */
export default function createIcon(icon: IconData) {
  const stroke = strokeOf(icon);
  const viewBox = `0 0 ${icon.size} ${icon.size}`;
  const draw = ({ size = 24, color = 'black', strokeWidth = 2, fill = 'none' }: IconProps) => (
    <svg
      aria-hidden="true"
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
      <path d={stroke} />
    </svg>
  );
  return Object.assign(draw, { displayName: icon.name });
}

const UNSHRUNK = { flexShrink: 0 };

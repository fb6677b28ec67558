import type { IconLook } from './renderIcon';

export function renderIcon({ path, boxSize, size, color, strokeWidth, fill }: IconLook) {
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox={`0 0 ${boxSize} ${boxSize}`}
      fill={fill}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      style={UNSHRUNK}
    >
      <path d={path} />
    </svg>
  );
}

const UNSHRUNK = { flexShrink: 0 };

/** An icon as Lucide describes it: shapes on a square of the given size. */
export type IconData = {
  name: string;
  size: number;
  node: [tag: string, attributes: Record<string, string>][];
};

/** All of the icon's shapes as one SVG path. */
export const strokeOf = (icon: IconData) => icon.node.map(pathOf).join('');

function pathOf([tag, shape]: IconData['node'][number]) {
  const at = (name: string) => Number(shape[name] ?? 0);
  switch (tag) {
    case 'path':
      // Many paths start with a relative move, which counts from the origin only in the first shape.
      return `M0 0${shape.d}`;
    case 'line':
      return `M${at('x1')} ${at('y1')}L${at('x2')} ${at('y2')}`;
    case 'polyline':
      return `M${shape.points}`;
    case 'polygon':
      return `M${shape.points}z`;
    case 'circle':
      return ellipse(at('cx'), at('cy'), at('r'), at('r'));
    case 'ellipse':
      return ellipse(at('cx'), at('cy'), at('rx'), at('ry'));
    case 'rect':
      return rect(at('x'), at('y'), at('width'), at('height'), at(shape.rx ? 'rx' : 'ry'));
    default:
      throw new Error(`Unsupported icon shape: ${tag}`);
  }
}

const ellipse = (x: number, y: number, rx: number, ry: number) =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0z`;

function rect(x: number, y: number, width: number, height: number, radius: number) {
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx} ${dy}`;
  return (
    `M${x + radius} ${y}h${across}${corner(radius, radius)}v${down}${corner(-radius, radius)}` +
    `h${-across}${corner(-radius, -radius)}v${-down}${corner(radius, -radius)}z`
  );
}

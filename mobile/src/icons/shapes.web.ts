import type * as phone from './shapes';

// The browser renders SVG elements natively.
export const Svg = 'svg' as unknown as typeof phone.Svg;
export const Path = 'path' as unknown as typeof phone.Path;

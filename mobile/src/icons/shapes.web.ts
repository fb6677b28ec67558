import type * as phone from './shapes';

// The page draws them itself.
export const Svg = 'svg' as unknown as typeof phone.Svg;
export const Path = 'path' as unknown as typeof phone.Path;

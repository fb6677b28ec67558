import { type ColorValue, processColor, StyleSheet } from 'react-native';
import { RNSVGGroup, RNSVGPath, RNSVGSvgAndroid } from 'react-native-svg';

export type IconLook = {
  path: string;
  /** The square that the path is drawn on. */
  boxSize: number;
  size: number;
  color: string;
  strokeWidth: number;
  fill: string;
};

const ROUND = 1;
const INHERITED = ['fill', 'stroke', 'strokeWidth', 'strokeLinecap', 'strokeLinejoin'];
/** Typed as the colour that these views take as well. */
const brush = (color: string) =>
  (color === 'none' ? null : { type: 0, payload: processColor(color) }) as unknown as ColorValue;
const BLACK = brush('black');

/**
 * The package's own native views, with the properties that its `Svg` and `Path` would give them.
 * A screen has dozens of icons, and those components take longer than the views.
 */
export function renderIcon({ path, boxSize, size, color, strokeWidth, fill }: IconLook) {
  return (
    <RNSVGSvgAndroid
      focusable={false}
      style={[styles.box, { width: size, height: size }]}
      bbWidth={size}
      bbHeight={size}
      minX={0}
      minY={0}
      vbWidth={boxSize}
      vbHeight={boxSize}
      align="xMidYMid"
      meetOrSlice={0}
    >
      <RNSVGGroup
        fill={brush(fill)}
        stroke={brush(color)}
        strokeWidth={strokeWidth}
        strokeLinecap={ROUND}
        strokeLinejoin={ROUND}
        propList={INHERITED}
      >
        <RNSVGPath fill={BLACK} d={path} />
      </RNSVGGroup>
    </RNSVGSvgAndroid>
  );
}

const styles = StyleSheet.create({
  box: { flex: 0, flexShrink: 0, backgroundColor: 'transparent', borderWidth: 0 },
});

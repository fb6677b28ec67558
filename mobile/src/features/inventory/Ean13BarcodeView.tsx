import { View } from 'react-native';
import Svg, { Path, Text } from 'react-native-svg';
import { font, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { EAN13_MODULES, ean13ToModules, normalizeEan13 } from './ean13';

// A scanner needs dark bars on white in either theme.
const INK = '#0f172a';
const PAPER = '#fff';
const HEIGHT = 74;
const BAR_HEIGHT = 52;

/** One path for all bars, with neighbouring dark modules merged so that no seam shows between them. */
function barsPath(modules: boolean[], moduleWidth: number) {
  let path = '';
  for (let start = modules.indexOf(true); start >= 0; ) {
    let end = start;
    while (modules[end]) end++;
    const width = Math.max((end - start) * moduleWidth, 0.5).toFixed(3);
    path += `M${(start * moduleWidth).toFixed(3)} 0h${width}v${BAR_HEIGHT}h-${width}z`;
    start = modules.indexOf(true, end);
  }
  return path;
}

export function Ean13BarcodeView({ code, width = 220 }: { code: string; width?: number }) {
  const { colors } = useAppTheme();
  const digits = normalizeEan13(code);
  const modules = digits && ean13ToModules(digits);
  if (!modules) return null;
  return (
    <View
      accessible
      accessibilityRole="image"
      aria-label={`Штрихкод ${digits}`}
      style={stylesOf(colors).card}
    >
      <Svg width={width} height={HEIGHT} viewBox={`0 0 ${width} ${HEIGHT}`}>
        <Path d={barsPath(modules, width / EAN13_MODULES)} fill={INK} />
        <Text {...font} x={width / 2} y={68} fontSize={13} fill={INK} textAnchor="middle">
          {digits}
        </Text>
      </Svg>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  card: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingVertical: space.s,
    // The quiet zone of eleven modules; without it the dark theme's card would read as a bar.
    paddingHorizontal: 26,
    borderRadius: space.s,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: PAPER,
  },
}));

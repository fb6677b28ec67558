import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Line, Polyline } from 'react-native-svg';
import { AppText } from '@/components/display/AppText';
import { formatNumberRu } from '@/format/formatMoneyNumber';
import { space, tabular } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

type ChartProps = {
  factIncome: number;
  factExpense: number;
  planIncome: number;
  planExpense: number;
  planMissing: boolean;
};

const [WIDTH, HEIGHT] = [520, 200];
const [LEFT, RIGHT, TOP, BASELINE] = [52, 504, 16, 164];
const PLAN_COLOR = '#6366f1';
const FACT_COLOR = '#d97706';

const amountText = (value: number) =>
  Number.isFinite(value) ? `${formatNumberRu(value, 0).replace(/\s/g, '.')} руб` : '—';

export function DashboardPlanFactChart(props: ChartProps) {
  const { colors } = useAppTheme();
  const points = [
    { label: 'План, приход', value: props.planIncome, x: LEFT, color: PLAN_COLOR },
    { label: 'План, расход', value: props.planExpense, x: RIGHT, color: PLAN_COLOR },
    { label: 'Факт, приход', value: props.factIncome, x: LEFT, color: FACT_COLOR },
    { label: 'Факт, расход', value: props.factExpense, x: RIGHT, color: FACT_COLOR },
  ].map((point) => ({ ...point, text: `${point.label}: ${amountText(point.value)}` }));
  // Android's SVG parser throws on a coordinate that is not a number.
  const plotted = points.filter(({ value }) => Number.isFinite(value));
  const largest = Math.max(1, ...plotted.map(({ value }) => value));
  const yOf = (value: number) => BASELINE - (value / largest) * (BASELINE - TOP);
  const lineOf = (color: string, dashes?: string) => {
    const ends = plotted.filter((point) => point.color === color);
    if (ends.length < 2) return null;
    return (
      <Polyline
        points={ends.map(({ x, value }) => `${x},${yOf(value)}`).join(' ')}
        fill="none"
        stroke={color}
        strokeWidth={2.5}
        strokeDasharray={dashes}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    );
  };
  return (
    <View style={styles.column}>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={`График плана и факта. ${points.map(({ text }) => text).join('. ')}`}
        style={styles.chart}
      >
        <Svg width="100%" height="100%" viewBox={`0 0 ${WIDTH} ${HEIGHT}`}>
          <Line x1={LEFT} y1={TOP} x2={LEFT} y2={BASELINE} stroke={colors.borderStrong} />
          <Line x1={LEFT} y1={BASELINE} x2={RIGHT} y2={BASELINE} stroke={colors.borderStrong} />
          {lineOf(PLAN_COLOR, '8,5')}
          {lineOf(FACT_COLOR)}
          {plotted.map(({ label, x, value, color }) => (
            <Circle
              key={label}
              cx={x}
              cy={yOf(value)}
              r={5}
              fill={color}
              stroke="#ffffff"
              strokeWidth={2}
            />
          ))}
        </Svg>
      </View>
      <View style={styles.ends}>
        <AppText kind="caption" tone="textMuted">
          Приход
        </AppText>
        <AppText kind="caption" tone="textMuted">
          Расход
        </AppText>
      </View>
      {props.planMissing && (
        <AppText kind="caption" tone="textSecondary" style={styles.center}>
          Плановые значения = 0: задайте план в разделе «Компания», чтобы линия «План» отражала
          бюджет.
        </AppText>
      )}
      <AppText kind="caption" tone="textMuted" style={styles.center}>
        Легенда: пунктир — план (приход → расход); сплошная оранжевая — факт.
      </AppText>
      {points.map(({ label, text, color }) => (
        <View key={label} style={styles.value}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <AppText kind="second" tone="textSecondary" style={tabular}>
            {text}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: space.s },
  // The bottom margin of the view box is empty, so the labels move up into it.
  chart: { aspectRatio: WIDTH / HEIGHT, marginBottom: -space.xxl },
  ends: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: space.s },
  center: { textAlign: 'center' },
  value: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  dot: { width: 10, height: 10, borderRadius: 5 },
});

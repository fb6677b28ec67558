import { Text, View } from 'react-native';
import { radius, space, type } from '@/theme/scale';
import { themedStyles } from '@/theme/themedStyles';
import type { ColorTokens } from '@/theme/tokens';

/** Tells a member who may read but not write why the controls are disabled. */
export function MoneyReadOnlyBanner({
  moduleLabelRu,
  colors,
}: {
  moduleLabelRu: string;
  colors: ColorTokens;
}) {
  const styles = stylesOf(colors);
  return (
    <View style={styles.banner}>
      <Text style={styles.title}>Только просмотр</Text>
      <Text style={styles.text}>
        У вас нет права изменять модули «{moduleLabelRu}». Доступно только чтение.
      </Text>
    </View>
  );
}

export const TasksReadOnlyBanner = MoneyReadOnlyBanner;

const stylesOf = themedStyles((colors) => ({
  banner: {
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.warningBorder,
    backgroundColor: colors.warningBg,
  },
  title: { ...type.second, fontWeight: '700', color: colors.warningText },
  text: { ...type.second, color: colors.text },
}));

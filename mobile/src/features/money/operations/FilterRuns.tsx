import { ActivityIndicator } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';

/** Beside a list's title, while its rows are still those of the former filter. */
export function FilterRuns({ query }: { query: { isPlaceholderData: boolean } }) {
  const { colors } = useAppTheme();
  if (!query.isPlaceholderData) return null;
  return <ActivityIndicator size="small" color={colors.brand600} accessibilityLabel="Загрузка" />;
}

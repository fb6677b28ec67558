import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Chip, ChipRow } from '@/components/controls/Chips';
import { AppText } from '@/components/display/AppText';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { asItems } from '@/lib/asItems';
import { useAuthProfile } from '@/session/useAuthProfile';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import type { HelpChatState } from './useHelpChatState';

/** What an empty dialog shows: a greeting for the user's screen, and questions to start with. */
export function HelpGreeting({ s: { greetingQ, popularQ, chipPick } }: { s: HelpChatState }) {
  const { colors } = useAppTheme();
  const { profile } = useAuthProfile();
  const firstName = profile?.user?.name?.trim().split(/\s+/)[0] || 'Пользователь';
  const greeting = greetingQ.isLoading ? 'Загрузка…' : (greetingQ.data?.greeting ?? '');
  const suggestions = asItems(greetingQ.data?.suggestions).map((id) => ({ id, label: id }));
  const popular = asItems(popularQ.data);
  return (
    <AppScrollView contentContainerStyle={styles.column}>
      <AppText>{`Привет, ${firstName}! ${greeting}`}</AppText>
      <View style={styles.chips}>
        {suggestions.map(({ id }) => (
          <Chip key={id} title={id} accent onPress={() => chipPick(id)} />
        ))}
      </View>
      {popularQ.isLoading && <ActivityIndicator color={colors.brand600} />}
      {popular.length > 0 && (
        <>
          <AppText kind="strong" accessibilityRole="header">
            Популярные вопросы:
          </AppText>
          <ChipRow
            options={popular.map(({ question }) => ({ id: question, label: question }))}
            value={null}
            onChange={chipPick}
          />
        </>
      )}
    </AppScrollView>
  );
}

const styles = StyleSheet.create({
  column: { gap: space.m, padding: space.l },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
});

import { StyleSheet, Text } from 'react-native';
import { List } from '@/components/lists/List';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

/** Pieces that end with a line where one ends in reach. */
const piecesOf = (text: string) => text.match(/[\s\S]{1,1999}(?:\n|$)|[\s\S]{1,2000}/g) ?? [];

/** One text view of a million characters would stand still for seconds, so it is a list of pieces. */
export function TextPreview({ text }: { text: string }) {
  return (
    <List
      data={piecesOf(text)}
      keyExtractor={(_, index) => String(index)}
      renderItem={({ item }) => <Piece text={item} />}
      contentContainerStyle={styles.page}
    />
  );
}

function Piece({ text }: { text: string }) {
  const { colors } = useAppTheme();
  return (
    <Text selectable style={[styles.text, { color: colors.text }]}>
      {text.replace(/\n$/, '')}
    </Text>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  text: { fontFamily: 'monospace', fontSize: 13, lineHeight: 19 },
});

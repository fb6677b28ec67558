import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { List } from './List';
import type { ListProps } from './listProps';

type HorizontalListProps<Item> = Pick<
  ListProps<Item>,
  'data' | 'renderItem' | 'keyExtractor' | 'ref'
>;

/** A virtualised row that scrolls sideways. Items set their own width; the tallest sets its height. */
export function HorizontalList<Item>({ renderItem, ...list }: HorizontalListProps<Item>) {
  return (
    <List
      horizontal
      showsHorizontalScrollIndicator={false}
      renderItem={(row) => <View style={row.index > 0 && styles.apart}>{renderItem(row)}</View>}
      contentContainerStyle={styles.content}
      style={styles.frame}
      {...list}
    />
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 0 },
  content: { paddingVertical: space.xs },
  apart: { marginLeft: space.s },
});

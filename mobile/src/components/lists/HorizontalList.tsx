import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { List } from './List';
import type { ListProps } from './listProps';

type HorizontalListProps<Item> = Pick<
  ListProps<Item>,
  'data' | 'renderItem' | 'keyExtractor' | 'extraData' | 'ref'
>;

/** A virtualised row that scrolls sideways. Items set their own width; the tallest sets its height. */
export function HorizontalList<Item>(props: HorizontalListProps<Item>) {
  return (
    <View style={styles.frame}>
      <List
        horizontal
        showsHorizontalScrollIndicator={false}
        ItemSeparatorComponent={Gap}
        {...props}
      />
    </View>
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  frame: { paddingVertical: space.xs },
  gap: { width: space.s },
});

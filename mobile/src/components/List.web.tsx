import type { Ref } from 'react';
import { FlatList } from 'react-native';
import type { List as PhoneList } from './List';
import type { ListProps } from './listProps';

/** In a browser the plain list mounts three times faster than the recycling one. */
export const List: typeof PhoneList = <Item,>({
  ref,
  getItemType,
  stickyRows,
  ...props
}: ListProps<Item>) => (
  <FlatList
    ref={ref as Ref<FlatList<Item>>}
    showsVerticalScrollIndicator={false}
    keyboardShouldPersistTaps="handled"
    initialNumToRender={12}
    maxToRenderPerBatch={12}
    windowSize={7}
    // It counts the header as its first row.
    stickyHeaderIndices={stickyRows?.map((row) => row + (props.ListHeaderComponent ? 1 : 0))}
    {...props}
  />
);

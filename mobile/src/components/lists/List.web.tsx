import type { Context, Ref } from 'react';
import { FlatList, VirtualizedList } from 'react-native';
import type { List as PhoneList } from './List';
import type { ListProps } from './listProps';

/** Through it a list finds the one around it. */
const ListAround = VirtualizedList.contextType as Context<unknown>;

/** In a browser the plain list mounts three times faster than the recycling one. */
export const List: typeof PhoneList = <Item,>({
  ref,
  getItemType,
  stickyRows,
  ...props
}: ListProps<Item>) => (
  // A window that opens from a row or a header is no part of that list: as on the phone, its own
  // list scrolls by itself. It would leave that to the other one, and run out of the window.
  <ListAround value={null}>
    <FlatList
      ref={ref as Ref<FlatList<Item>>}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      // Below a header the first rows are hardly in sight: the others come a moment later.
      initialNumToRender={props.ListHeaderComponent ? 4 : 12}
      maxToRenderPerBatch={12}
      windowSize={7}
      // By default it works out its rows anew at every frame of a scroll.
      scrollEventThrottle={48}
      // It counts the header as its first row.
      stickyHeaderIndices={stickyRows?.map((row) => row + (props.ListHeaderComponent ? 1 : 0))}
      {...props}
    />
  </ListAround>
);

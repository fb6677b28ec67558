import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import { type LayoutChangeEvent, View, type ViewProps } from 'react-native';
import type { ListProps } from './listProps';

// By default FlashList holds its first visible row in place, so the page would jump whenever rows
// are added or removed above it.
const KEEP_OFFSET = { disabled: true };

// A row's layout event can arrive after the data has shrunk, and FlashList then throws on the row's
// old index. That row is about to go, so its size no longer matters.
function reportLayout(onLayout: ViewProps['onLayout'], event: LayoutChangeEvent) {
  try {
    onLayout?.(event);
  } catch (error) {
    if (!String(error).includes('index out of bounds')) throw error;
  }
}

function Cell({ index: _, onLayout, ...view }: ViewProps & { index: number }) {
  return <View {...view} onLayout={(event) => reportLayout(onLayout, event)} />;
}

/** A long list: only the visible rows are mounted, and their native views are recycled. */
export function List<Item>({ ref, stickyRows, ...props }: ListProps<Item>) {
  return (
    <FlashList
      ref={ref as Ref<FlashListRef<Item>>}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      nestedScrollEnabled
      maintainVisibleContentPosition={KEEP_OFFSET}
      CellRendererComponent={Cell}
      stickyHeaderIndices={stickyRows}
      {...props}
    />
  );
}

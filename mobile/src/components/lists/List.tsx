import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import type { ListProps } from './listProps';

// By default FlashList holds its first visible row in place, so the page would jump whenever rows
// are added or removed above it.
const KEEP_OFFSET = { disabled: true };

/** A long list: only the visible rows are mounted, and their native views are recycled. */
export function List<Item>({ ref, stickyRows, ...props }: ListProps<Item>) {
  return (
    <FlashList
      ref={ref as Ref<FlashListRef<Item>>}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      nestedScrollEnabled
      maintainVisibleContentPosition={KEEP_OFFSET}
      stickyHeaderIndices={stickyRows}
      {...props}
    />
  );
}

import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import type { ListProps } from './listProps';

/** A long list: only what is in view is drawn. On the phone it reuses the native views. */
export function List<Item>({ ref, stickyRows, ...props }: ListProps<Item>) {
  return (
    <FlashList
      ref={ref as Ref<FlashListRef<Item>>}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      stickyHeaderIndices={stickyRows}
      {...props}
    />
  );
}

import type { ReactElement, Ref } from 'react';

export type ChatScrollerHandle = { scrollToEnd(): void };

export type ChatScrollerProps<Item> = {
  /** The oldest first. */
  data: readonly Item[];
  renderItem: (item: Item) => ReactElement;
  keyExtractor: (item: Item) => string;
  /** How far the newest message is below the lower edge. */
  onScrolled: (distanceFromEnd: number) => void;
  ref: Ref<ChatScrollerHandle>;
};

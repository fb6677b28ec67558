import type { ReactElement, Ref } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, StyleProp, ViewStyle } from 'react-native';

export type ListHandle = {
  scrollToEnd(options?: { animated?: boolean }): void;
  scrollToOffset(options: { offset: number; animated?: boolean }): void;
  scrollToIndex(options: { index: number; animated?: boolean }): void;
  /** Relative to the first row; an estimate for rows that have not been rendered yet. */
  getLayout(index: number): { y: number } | undefined;
  /** The height of the header. */
  getFirstItemOffset(): number;
  getChildContainerDimensions(): { height: number };
};

/** The part of FlashList's props that the app uses. */
export type ListProps<Item> = {
  data: readonly Item[];
  /** Defined outside the component; rows of several kinds are a union with `getItemType`. */
  renderItem: (row: { item: Item; index: number }) => ReactElement | null;
  keyExtractor: (item: Item, index: number) => string;
  getItemType?: (item: Item) => string;
  /** What rows read beside their item; a change re-renders them. */
  extraData?: unknown;
  /** Rows that stay at the top while what follows them scrolls. */
  stickyRows?: number[];
  ListHeaderComponent?: ReactElement | null;
  ListFooterComponent?: ReactElement | null;
  ListEmptyComponent?: ReactElement | null;
  ItemSeparatorComponent?: React.ComponentType | null;
  onEndReached?: () => void;
  onEndReachedThreshold?: number;
  onRefresh?: () => void;
  refreshing?: boolean;
  onScroll?: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
  /** The rows have been laid out, and are not painted yet. */
  onCommitLayoutEffect?: () => void;
  onContentSizeChange?: (width: number, height: number) => void;
  /** How far beyond each edge rows are mounted, in points. */
  drawDistance?: number;
  /** Use `HorizontalList` rather than setting this. */
  horizontal?: boolean;
  showsVerticalScrollIndicator?: boolean;
  showsHorizontalScrollIndicator?: boolean;
  contentContainerStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<ListHandle>;
};

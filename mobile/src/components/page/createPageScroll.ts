import { type ContextType, createRef } from 'react';
import type {
  GestureResponderEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
  View,
} from 'react-native';
import type { ListHandle } from '@/components/lists/listProps';
import { space } from '@/theme/scale';
import { createSectionHold } from './createSectionHold';
import type { RevealInPage } from './ScrollIntoView';

/** Where a page is scrolled, outside of the component: none of it renders anything. */
export function createPageScroll() {
  const frame = createRef<View>();
  /** A page has one of these two. */
  const scrollView = createRef<ScrollView>();
  const list = createRef<ListHandle>();
  let scrolled = 0;

  const scrollTo = (offset: number) => {
    scrollView.current?.scrollTo({ y: offset, animated: false });
    list.current?.scrollToOffset({ offset, animated: false });
  };
  const hold = createSectionHold({ topOfRow: (row) => list.current?.topOf(row), scrollTo });

  const reveal: ContextType<typeof RevealInPage> = (view, { onlyIfLow } = {}) =>
    frame.current?.measureInWindow((_x, frameTop, _width, height) =>
      view.measureInWindow((_, top) => {
        if (onlyIfLow && top - frameTop < height / 2) return;
        scrollTo(Math.max(0, scrolled + top - frameTop - space.s));
        hold.revealed(space.s);
      }),
    );

  return {
    frame,
    scrollView,
    list,
    reveal,
    toTop: () => {
      scrollTo(0);
      hold.revealed(0);
    },
    toRow: (index: number) => {
      list.current?.scrollToIndex({ index, animated: false });
      hold.revealed(0);
    },
    toList: hold.reveal,
    laidOut: hold.laidOut,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      scrolled = contentOffset.y;
      hold.scrolled(scrolled, contentSize.height - layoutMeasurement.height);
    },
    onTouchStart: ({ nativeEvent }: GestureResponderEvent) => {
      const [touch] = nativeEvent.touches;
      if (touch) frame.current?.measureInWindow((_, top) => hold.touched(touch.pageY - top));
    },
  };
}

import { Fragment, startTransition, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { space } from '@/theme/scale';
import type { ChatScroller as PhoneScroller } from './ChatScroller';
import type { ChatScrollerProps } from './chatListProps';

/** About what fits the screen. */
const FIRST = 10;
const STEP = 16;

/**
 * Browsers start a reversed box at its end and keep it there while it grows. The newest messages
 * render at once, the older ones in later steps.
 */
export const ChatScroller: typeof PhoneScroller = <Item,>({
  data,
  renderItem,
  keyExtractor,
  onScrolled,
  ref,
}: ChatScrollerProps<Item>) => {
  const view = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => ({
    scrollToEnd: () => view.current?.scrollToEnd({ animated: true }),
  }));
  const [rendered, setRendered] = useState(FIRST);
  const isComplete = rendered >= data.length;
  useEffect(() => {
    if (isComplete) return;
    const timer = setTimeout(() => startTransition(() => setRendered(rendered + STEP)), 30);
    return () => clearTimeout(timer);
  }, [isComplete, rendered]);
  return (
    <ScrollView
      ref={view}
      style={styles.reversed}
      contentContainerStyle={styles.content}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => onScrolled(-nativeEvent.contentOffset.y)}
    >
      {data.slice(isComplete ? 0 : -rendered).map((item) => (
        <Fragment key={keyExtractor(item)}>{renderItem(item)}</Fragment>
      ))}
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  reversed: { flexDirection: 'column-reverse' },
  content: { padding: space.m },
});

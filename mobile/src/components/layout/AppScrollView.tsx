import { Keyboard, ScrollView, type ScrollViewProps } from 'react-native';

type Props = Omit<ScrollViewProps, 'keyboardDismissMode' | 'onScrollBeginDrag'> & {
  keyboardDismissMode?: 'on-drag';
  ref?: React.Ref<ScrollView>;
};

/** The scroll container of the app's screens and sheets. */
export const AppScrollView = ({ keyboardDismissMode, ...props }: Props) => (
  <ScrollView
    showsVerticalScrollIndicator={false}
    showsHorizontalScrollIndicator={false}
    keyboardShouldPersistTaps="handled"
    // This is all that "on-drag" does on Android. In a browser the mode blurs the focused field on
    // every scroll, also on the one that brings the field into view.
    onScrollBeginDrag={keyboardDismissMode && (() => Keyboard.dismiss())}
    {...props}
  />
);

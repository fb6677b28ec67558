import { ScrollView, type ScrollViewProps } from 'react-native';

/** The scroll container of the app's screens and sheets. */
export const AppScrollView = (props: ScrollViewProps & { ref?: React.Ref<ScrollView> }) => (
  <ScrollView
    showsVerticalScrollIndicator={false}
    showsHorizontalScrollIndicator={false}
    keyboardShouldPersistTaps="handled"
    {...props}
  />
);

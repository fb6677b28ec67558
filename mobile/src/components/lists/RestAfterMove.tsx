import { View, type ViewProps } from 'react-native';
import { useRestAfterMove } from './useRestAfterMove';

/** Around a row, or the controls of one, where no list component does it. */
export function RestAfterMove({ style, ...props }: ViewProps) {
  const [view, resting] = useRestAfterMove();
  return <View {...props} ref={view} collapsable={false} style={[style, resting]} />;
}

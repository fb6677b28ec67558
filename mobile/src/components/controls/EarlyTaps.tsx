import { StyleSheet, View } from 'react-native';
import { noteEarlyTap } from '@/lib/doubleTap';

/**
 * In a control that takes no tap, mostly because its action still runs: on a slow line an impatient
 * finger taps on, and would hit what takes the control's place in the end. It fills the control,
 * because a disabled one hears only the touches of what lies in it.
 */
export const EarlyTaps = () => <View onTouchStart={noteEarlyTap} style={StyleSheet.absoluteFill} />;

import { useWindowDimensions } from 'react-native';

/** On a narrower phone, or with a larger font, a line of actions fits only without its icons. */
export function useRoomForIcons() {
  const { width, fontScale } = useWindowDimensions();
  return width / Math.max(1, fontScale) >= 410;
}

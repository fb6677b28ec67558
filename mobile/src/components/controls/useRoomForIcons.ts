import { useWindowDimensions } from 'react-native';

/** On a narrower phone a line of actions fits only without its icons. */
export const useRoomForIcons = () => useWindowDimensions().width >= 410;

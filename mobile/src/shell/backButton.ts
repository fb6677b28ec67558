import { BackHandler } from 'react-native';

/** Calls the handler at a press of the system's back button; true from it consumes the press. */
export function onBackButton(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}

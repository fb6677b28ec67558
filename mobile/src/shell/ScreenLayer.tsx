import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';

export type ScreenLayerProps = { isCovered: boolean; children: ReactNode };

export const SCREEN_PRESENTATION: NativeStackNavigationOptions['presentation'] = 'card';

/** A covered screen is hidden but keeps its layout. On a phone the native stack sees to both. */
export const ScreenLayer = ({ children }: ScreenLayerProps): ReactNode => children;

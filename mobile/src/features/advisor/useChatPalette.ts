import { useAppTheme } from '@/theme/ThemeProvider';

const LIGHT = { area: '#dfe8f1', userBubble: '#e3efff', bubble: '#ffffff' };
const DARK = { area: '#0e1621', userBubble: '#2b4a73', bubble: '#17212b' };

export const useChatPalette = () => (useAppTheme().isDark ? DARK : LIGHT);

import { Platform, type TextStyle } from 'react-native';

/** The one scale of spacing, corners and type. */
export const space = { xs: 4, s: 8, m: 12, l: 16, xl: 20, xxl: 24 } as const;

export const radius = { field: 12, card: 16, chip: 18, sheet: 22 } as const;

export const control = { small: 44, normal: 48, main: 52, chip: 36 } as const;

// The phone's own font. The browser's default font stack would try three others first.
export const font: { fontFamily?: string } =
  Platform.OS === 'web' ? { fontFamily: 'Roboto, Arial, sans-serif' } : {};

export const type = {
  pageTitle: { ...font, fontSize: 24, lineHeight: 30, fontWeight: '700' },
  cardTitle: { ...font, fontSize: 17, lineHeight: 22, fontWeight: '600' },
  text: { ...font, fontSize: 15, lineHeight: 21 },
  strong: { ...font, fontSize: 15, lineHeight: 21, fontWeight: '600' },
  second: { ...font, fontSize: 14, lineHeight: 20 },
  caption: { ...font, fontSize: 12.5, lineHeight: 17 },
  bigNumber: {
    ...font,
    fontSize: 30,
    lineHeight: 38,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
  },
  tabLabel: { ...font, fontSize: 11.5, lineHeight: 14, fontWeight: '500' },
} as const satisfies Record<string, TextStyle>;

/** Digits of one width, for numbers in a column. */
export const tabular: TextStyle = { fontVariant: ['tabular-nums'] };

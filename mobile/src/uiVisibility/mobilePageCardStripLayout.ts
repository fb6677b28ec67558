import { space } from '@/theme/scale';

/** Between the strip and the card below it. */
export const MOBILE_PAGE_CARD_STRIP_GAP_PX = space.m;
export const MOBILE_PAGE_CARD_STRIP_GUTTER_PX = space.l;

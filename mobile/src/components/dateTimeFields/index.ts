export * from './localDateTime';
export { MobileDateField } from './MobileDateField';
export { MobileDateTimeField } from './MobileDateTimeField';
export { MobileTimeField } from './MobileTimeField';

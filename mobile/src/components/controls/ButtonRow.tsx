export { SideBySide as ButtonRow } from '@/components/layout/SideBySide';

import { AppText } from '@/components/display/AppText';

/** Explains the section or the controls next to it. */
export const Lead = ({ text }: { text: string }) => (
  <AppText kind="second" tone="textSecondary">
    {text}
  </AppText>
);

import { AppText } from '@/components/display/AppText';

export const Hint = ({ text }: { text: string }) => (
  <AppText kind="second" tone="textMuted">
    {text}
  </AppText>
);

import { AppText } from './AppText';

/** What went wrong, beside what the user did; nothing while there is nothing to say. */
export const ErrorText = ({ text }: { text: string | null | undefined }) =>
  text ? (
    <AppText kind="second" tone="dangerText" accessibilityLiveRegion="polite">
      {text}
    </AppText>
  ) : null;

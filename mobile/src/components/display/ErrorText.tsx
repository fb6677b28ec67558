import { AppText } from './AppText';

/** An inline error message. It renders nothing without a text. */
export const ErrorText = ({ text }: { text: string | null | undefined }) =>
  text ? (
    <AppText kind="second" tone="dangerText" accessibilityLiveRegion="polite">
      {text}
    </AppText>
  ) : null;

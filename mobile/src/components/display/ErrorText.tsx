import { AppText, type AppTextProps } from './AppText';

/** An inline error message. It renders nothing without a text. */
export const ErrorText = ({
  text,
  ...props
}: AppTextProps & { text: string | null | undefined }) =>
  text ? (
    <AppText kind="second" tone="dangerText" accessibilityLiveRegion="polite" {...props}>
      {text}
    </AppText>
  ) : null;

import { AppText } from '@/components/display/AppText';
import type { WizardMessage } from './useWizardBase';

export const MessageLine = ({ message }: { message: WizardMessage | null }) =>
  message && (
    <AppText
      kind="second"
      tone={message.isFailure ? 'dangerText' : 'brand600'}
      accessibilityLiveRegion="polite"
    >
      {message.text}
    </AppText>
  );

import PhoneIncoming from 'lucide-react-native/icons/phone-incoming';
import PhoneMissed from 'lucide-react-native/icons/phone-missed';
import PhoneOutgoing from 'lucide-react-native/icons/phone-outgoing';
import type { TelephonyCall } from '@/api/commApi';
import { dotted } from '@/format/dotted';
import { callHeadline, callParties, formatCallDuration } from '../commLabels';
import { IconSummary } from '../IconSummary';

type CallSummaryProps = { call: TelephonyCall; withDuration?: boolean };

export function CallSummary({ call, withDuration }: CallSummaryProps) {
  const isFailed = call.status === 'missed' || Boolean(call.failReason);
  const directionIcon = call.direction === 'outbound' ? PhoneOutgoing : PhoneIncoming;
  return (
    <IconSummary
      icon={isFailed ? PhoneMissed : directionIcon}
      tone={isFailed ? 'dangerText' : 'brand600'}
      title={dotted(callHeadline(call), withDuration && formatCallDuration(call.durationSec))}
      caption={callParties(call)}
    />
  );
}

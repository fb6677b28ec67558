import { lazyModal } from '@/components/layout/lazyScreen';
import type { ComposerProps } from './compose/Composer';

const Composer = lazyModal(() => import('./compose/Composer').then((m) => m.Composer));

/** Writes and sends one e-mail. Another proposal, reply or prefill starts a new draft. */
export function ComposeEmailModal({ visible, ...props }: ComposerProps & { visible: boolean }) {
  if (!visible) return null;
  const { defaultSubject, defaultBodyHtml, proposalId, inReplyToEmailId } = props.context;
  const draftKey = [defaultSubject, defaultBodyHtml, proposalId, inReplyToEmailId].join('\n');
  return <Composer key={draftKey} {...props} />;
}

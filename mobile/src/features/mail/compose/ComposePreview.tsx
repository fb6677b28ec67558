import type { UserMailSettings } from '@/api/userMailSettingsApi';
import { useDebouncedValue } from '@/lib/useDebouncedValue';
import { useFormValue } from '@/lib/useRecordForm';
import { MailFrame } from '../MailFrame';
import type { ComposeDraft } from './useComposeDraft';

type ComposePreviewProps = { draft: ComposeDraft; settings: UserMailSettings | undefined };

/** The body with the signature that the server will add. */
export function ComposePreview({ draft, settings }: ComposePreviewProps) {
  const body = useFormValue(draft.form, 'bodyHtml') || draft.templateTexts.bodyHtml;
  const isSigned = useFormValue(draft.form, 'includeSignature');
  const signature = settings?.defaultSignatureHtml?.trim() || settings?.signatureHtml?.trim();
  // Each change reloads the web view, which would flicker at every keystroke.
  const html = useDebouncedValue(
    isSigned && signature ? `${body}<br/><br/>${signature}` : body,
    300,
  );
  return html ? <MailFrame html={html} label="Предпросмотр письма" height={160} /> : null;
}

import { useQuery } from '@tanstack/react-query';
import Send from 'lucide-react-native/icons/send';
import { useEffect, useEffectEvent, useId } from 'react';
import { Button } from '@/components/controls/Button';
import { Hint } from '@/components/display/Hint';
import { Notice } from '@/components/display/Notice';
import { FailedState } from '@/components/lists/ListState';
import { AppModal } from '@/components/modals/AppModal';
import { ModalBar } from '@/components/modals/ModalBar';
import { Page } from '@/components/page/Page';
import { askToRepeat } from '@/data/createOnce';
import { useAction } from '@/data/useAction';
import { useFormReady, useFormSelector } from '@/data/useRecordForm';
import { AS_ALERT } from '@/lib/errorTexts';
import { alertDone } from '@/toast/systemAlert';
import { useCloseForm } from '@/uiVisibility';
import type { ComposeContext } from '../composeContext';
import { sendBlockReason, senderLine } from '../mailLabels';
import { userMailSettingsQuery } from '../mailQueries';
import { ComposeAttachments } from './ComposeAttachments';
import { ComposeFields } from './ComposeFields';
import { ComposePreview } from './ComposePreview';
import { useComposeDraft } from './useComposeDraft';
import { useStagedAttachments } from './useStagedAttachments';

export type ComposerProps = {
  onClose: () => void;
  title?: string;
  context: ComposeContext;
  /** Unique to one opening. With it the draft is back after another screen has covered the host. */
  draftId?: string;
  /** After a successful send, before `onClose`. The journals refresh themselves. */
  onSent?: () => void;
};

export function Composer({
  onClose,
  title = 'Написать письмо',
  context,
  draftId,
  onSent,
}: ComposerProps) {
  const { data: settings, isLoadingError, refetch } = useQuery(userMailSettingsQuery);
  const ownId = useId();
  const draft = useComposeDraft(draftId ?? ownId, context);
  const attachments = useStagedAttachments(draftId ?? ownId, draft.form);
  const isReady = useFormReady(draft.form);
  const hasRecipient = useFormSelector(draft.form, ({ to }) => to.trim() !== '');
  const blockReason = sendBlockReason(settings);

  const sendM = useAction(
    async () => {
      await draft.send();
      alertDone('Письмо отправлено');
      onSent?.();
    },
    { ...AS_ALERT, record: draft.record, changes: ['email'] },
  );
  // By the form, because the user may have closed the composer and opened it again meanwhile.
  const isSent = !isReady && !sendM.isPending;
  const closeSent = useEffectEvent(onClose);
  useEffect(() => {
    if (isSent) closeSent();
  }, [isSent]);
  const leave = useCloseForm(draft.form, onClose);
  const close = () => {
    // After a lost response the user looks whether the e-mail has gone out, and comes back. The next
    // opening wouldn't wait for a file that is still being uploaded.
    if (draft.form.staysWhenClosed() && !attachments.addM.isPending) onClose();
    else leave();
  };
  const send = () => {
    askToRepeat(
      draft.form,
      'Отправить',
      'На прошлую попытку сервер не ответил, но письмо могло уйти. Проверьте переписку, чтобы клиент не получил его дважды.',
      sendM.mutate,
    );
  };
  const canSend =
    isReady &&
    !blockReason &&
    hasRecipient &&
    !attachments.isOverLimit &&
    !attachments.addM.isPending;

  return (
    <AppModal visible animation="slide" label={title} onClose={close}>
      <ModalBar back title={title} onClose={close} />
      <Page>
        {isLoadingError ? (
          <FailedState text="Не удалось загрузить настройки почты" onRetry={refetch} />
        ) : (
          <Notice tone="error" text={blockReason} />
        )}
        {settings?.fromEmail ? <Hint>{senderLine(settings)}</Hint> : null}
        <ComposeFields draft={draft} />
        <ComposeAttachments
          attachments={attachments}
          withProposal={Boolean(context.proposalId)}
          locked={sendM.isPending}
        />
        <ComposePreview draft={draft} settings={settings} />
        <Button
          main
          icon={Send}
          title="Отправить"
          busy={sendM.isPending}
          disabled={!canSend}
          onPress={send}
        />
      </Page>
    </AppModal>
  );
}

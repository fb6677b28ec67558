import type { UserMailSettings } from '@/api/userMailSettingsApi';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { Notice } from '@/components/display/Notice';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { mailModeRu, senderLine } from './mailLabels';

const MODE_NOTES = new Map([
  ['per_user_required', ' — без подключённого ящика отправка и приём недоступны.'],
  ['per_user', ' — личный ящик необязателен.'],
]);

function serversOf({ smtpHost, imapHost }: UserMailSettings) {
  const servers = [smtpHost && `SMTP: ${smtpHost}`, imapHost && `IMAP: ${imapHost}`];
  return smtpHost || imapHost ? ` (${servers.filter(Boolean).join(', ')})` : '';
}

/** What the company's setup means for this user's sending and receiving. */
export function UserMailStatus({ settings }: { settings: UserMailSettings }) {
  const { receiveEmail, lastInboundSyncAt, lastInboundSyncStatus } = settings;
  const mode = settings.mailMode ?? 'shared';
  const source = settings.receiveSource === 'company' ? 'общий ящик' : 'личный';
  const canSend = Boolean(settings.sendReady && settings.fromEmail);
  // A missing mailbox blocks both directions with the same words.
  const isRepeated = !canSend && settings.receiveBlockReason === settings.blockReason;
  return (
    <>
      <Hint>
        Личный ящик для отправки и приёма. Без него в режиме «Персональные с fallback» используется
        общий ящик компании. SMTP/IMAP задаёт администратор{serversOf(settings)}.
      </Hint>
      <AppText kind="second" tone="textSecondary">
        Режим компании: {mailModeRu(mode)}
        {MODE_NOTES.get(mode)}
      </AppText>
      {canSend ? (
        <Notice tone="success" text={senderLine(settings)} />
      ) : (
        <Notice tone="error" text={settings.blockReason} />
      )}
      {settings.receiveReady && receiveEmail ? (
        <Notice tone="success" text={`Приём с: ${source} <${receiveEmail}>`} />
      ) : (
        !isRepeated && <Notice tone="error" text={settings.receiveBlockReason} />
      )}
      {lastInboundSyncAt ? (
        <AppText kind="caption" tone="textMuted">
          Последняя синхронизация IMAP: {formatDateTimeRu(lastInboundSyncAt)}
          {lastInboundSyncStatus ? ` — ${lastInboundSyncStatus}` : ''}
        </AppText>
      ) : null}
      <AppText kind="caption" tone="textMuted">
        Тест IMAP проверяет только подключение. Для загрузки новых писем в переписку используйте
        «Получить» в блоке переписки (CRM, сделка, проект).
      </AppText>
    </>
  );
}

import type { EmployeeProfile } from '@/api/people/profiles';
import type { UserMailSettings } from '@/api/userMailSettingsApi';

export const MAIL_MODES = [
  { id: 'shared', label: 'Общий ящик компании' },
  { id: 'per_user', label: 'Персональные ящики (с fallback)' },
  { id: 'per_user_required', label: 'Только персональные ящики' },
] as const;

export const mailModeRu = (mode: string | null | undefined) =>
  MAIL_MODES.find(({ id }) => id === mode)?.label ?? (mode?.trim() ? mode : '—');

export function formatMailEmployeeLabel(profile: Omit<EmployeeProfile, 'userId'>) {
  const name = (profile.user?.name ?? profile.userName ?? '').trim();
  const email = profile.user?.email?.trim();
  const position = profile.position?.trim();
  if (email) return name ? `${name} (${email})` : email;
  const who = name || 'Сотрудник';
  return position ? `${who} — ${position}` : who;
}

type InboundFetchState = {
  imapConfigured: boolean;
  receiveReady: boolean;
  mailMode?: string | null;
  isOwnerOrAdmin: boolean;
  syncMailboxUserId?: string;
};

/** Why new mail cannot be fetched; null when it can. */
export function resolveInboundFetchHint(state: InboundFetchState) {
  if (!state.imapConfigured) {
    return 'Администратор должен указать IMAP-сервер в разделе «Компания → Почта».';
  }
  if (state.receiveReady || state.syncMailboxUserId) return null;
  if (state.mailMode === 'per_user_required') {
    return 'Подключите почтовый ящик в «Кадры → Мой ящик».';
  }
  return state.isOwnerOrAdmin
    ? 'Настройте SMTP и IMAP компании или подключите личный ящик в «Кадры → Мой ящик».'
    : 'Попросите администратора настроить общий ящик или подключите личный ящик в «Кадры → Мой ящик».';
}

const RECEIVE_SOURCES = new Map([
  ['company', 'общий ящик'],
  ['user', 'личный'],
]);

export function inboundFetchExplanation(settings: UserMailSettings | undefined) {
  const source = RECEIVE_SOURCES.get(settings?.receiveSource ?? '');
  const mailbox = source && settings?.receiveEmail ? ` (${source}: ${settings.receiveEmail})` : '';
  return `«Получить» загружает новые письма с IMAP${mailbox}.`;
}

export const senderLine = ({ fromName, fromEmail }: UserMailSettings) =>
  `Отправка с: ${fromName ? `${fromName} ` : ''}<${fromEmail}>`;

/** Why this user cannot send now; null when they can. */
export function sendBlockReason(settings: UserMailSettings | undefined) {
  if (settings?.sendReady !== true) {
    return (
      settings?.blockReason ||
      'Отправка недоступна. Подключите ящик в «Кадры → Мой почтовый ящик» или обратитесь к администратору.'
    );
  }
  return settings.mailMode === 'per_user_required' && settings.isConnected !== true
    ? 'В компании включён режим «только персональные ящики». Подключите свой ящик перед отправкой.'
    : null;
}

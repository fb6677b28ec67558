import { replaceEqualDeep } from '@tanstack/react-query';
import type { TaskAttachment, TaskMessage, TaskMessagePage } from '@/api/tasksApi';

const MARGIN_SECONDS = 300;

const SIGNED_AT = /^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/i;

/** When a signed URL stops working, in seconds since 1970; null when the URL doesn't say. */
function expiryOf(url: string): number | null {
  let query: URLSearchParams;
  try {
    query = new URL(url).searchParams;
  } catch {
    return null;
  }
  const signedAt = query.get('X-Amz-Date');
  const lasts = query.get('X-Amz-Expires');
  if (signedAt && lasts) {
    const time = signedAt.trim().replace(SIGNED_AT, '$1-$2-$3T$4:$5:$6Z');
    const signed = SIGNED_AT.test(signedAt.trim()) ? Date.parse(time) / 1000 : Number.NaN;
    const expiry = Number(lasts) > 0 ? signed + Number(lasts) : Number.NaN;
    return Number.isFinite(expiry) ? expiry : null;
  }
  const expires = Number(query.get('Expires') || Number.NaN);
  return Number.isFinite(expires) && expires > 1_000_000_000 ? expires : null;
}

export function isPresignedUrlFresh(url: string, marginSeconds = MARGIN_SECONDS): boolean {
  const expiry = expiryOf(url);
  return expiry !== null && Date.now() / 1000 < expiry - marginSeconds;
}

/** Files whose URL did not load: they take each new URL until one does. */
const broken = new Set<string>();

/** False when it was known before. */
export function markTaskChatAttachmentUrlBroken(fileKey: string | null | undefined): boolean {
  const key = fileKey?.trim();
  if (!key || broken.has(key)) return false;
  broken.add(key);
  return true;
}

export function clearTaskChatAttachmentUrlBroken(fileKey?: string) {
  if (fileKey === undefined) broken.clear();
  else broken.delete(fileKey.trim());
}

/** Anything but an array counts as no attachments. */
export const attachmentsOf = ({ payload }: TaskMessage): TaskAttachment[] =>
  Array.isArray(payload?.attachments) ? payload.attachments : [];

/**
 * Every response has freshly signed URLs. A fetched page keeps the URLs that are still good, and
 * what did not change keeps its identity, up to the page itself: a poll without news re-renders nothing
 * and loads no image again.
 */
export function stabilizeTaskMessagesPage(
  fetched: TaskMessagePage,
  cached: TaskMessagePage | undefined,
): TaskMessagePage {
  if (!cached?.items?.length || !fetched.items) return fetched;
  const before = new Map(cached.items.map((message) => [message.id, message]));
  const urls = new Map<string, string>();
  for (const { fileKey, url } of cached.items.flatMap(attachmentsOf)) {
    if (fileKey && url) urls.set(fileKey, url);
  }

  const keepUrl = (attachment: TaskAttachment) => {
    const { fileKey, url } = attachment;
    const known = fileKey && !broken.has(fileKey) ? urls.get(fileKey) : undefined;
    return url && known && isPresignedUrlFresh(known) ? { ...attachment, url: known } : attachment;
  };
  const items = fetched.items.map((message) => {
    const attachments = attachmentsOf(message);
    const kept =
      attachments.length > 0
        ? { ...message, payload: { ...message.payload, attachments: attachments.map(keepUrl) } }
        : message;
    return replaceEqualDeep(before.get(message.id), kept);
  });

  const isSame =
    fetched.total === cached.total &&
    items.length === cached.items.length &&
    items.every((message, index) => message === cached.items[index]);
  return isSame ? cached : { ...fetched, items };
}

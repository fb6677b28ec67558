import { ApiRequestError } from '@/lib/apiClient';

const TOO_LARGE =
  'Файл слишком большой для сервера. Выберите фото меньшего размера или сожмите его перед отправкой.';

function messageIn(body: unknown): string {
  if (typeof body === 'string') {
    try {
      const parsed: unknown = JSON.parse(body);
      return typeof parsed === 'string' ? '' : messageIn(parsed);
    } catch {
      return '';
    }
  }
  const message = body && typeof body === 'object' && 'message' in body ? body.message : undefined;
  return typeof message === 'string' ? message : '';
}

/** The text that a user sees for a failure of any kind. */
export function extractErrorMessage(error: unknown, fallback: string): string {
  if (!(error instanceof ApiRequestError)) {
    return (error instanceof Error && error.message) || fallback;
  }
  if (error.status === 413) return TOO_LARGE;
  return messageIn(error.body) || error.message || fallback;
}

import type { Document } from '@/api/documentsApi';
import { askToConfirm } from '@/toast/systemAlert';

/**
 * For what makes the server write a document's text anew: one question about all that it replaces.
 * Without a warning it runs at once.
 */
export function confirmRewrite(
  document: Document | undefined,
  warning: string | false,
  rewrite: () => void,
) {
  const isSigned = document?.status === 'signed' || document?.status === 'executed';
  const warnings = [isSigned && 'Документ подписан, а его текст изменится.', warning];
  if (!warnings.some(Boolean)) return rewrite();
  askToConfirm('Заменить текст?', warnings.filter(Boolean).join(' '), 'Заменить', rewrite);
}

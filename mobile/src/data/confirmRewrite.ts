import { askToConfirm } from '@/toast/systemAlert';

type Signable = { status?: string | null } | null | undefined;

const isSigned = (document: Signable) =>
  document?.status === 'signed' || document?.status === 'executed';

/**
 * For what makes the server write the text of one or more documents anew: one question about all
 * that it replaces. Without a warning it runs at once. Their status is taken as it has loaded.
 */
export function confirmRewrite(
  documents: Signable | readonly Signable[],
  warning: string | false,
  rewrite: () => void,
) {
  const signed = [documents].flat().some(isSigned);
  const warnings = [signed && 'Документ подписан, а его текст изменится.', warning].filter(Boolean);
  if (warnings.length === 0) return rewrite();
  askToConfirm('Заменить текст?', warnings.join(' '), 'Заменить', rewrite);
}

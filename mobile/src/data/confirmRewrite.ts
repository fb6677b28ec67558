import { askToConfirm } from '@/toast/systemAlert';
import { afterWrites, writeInTurn } from './writes';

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

/**
 * For a request that writes the texts of several documents, which takes a while: until it has ended,
 * none of them can be signed or exported with the old one.
 */
export function rewriteTexts<Result>(ids: readonly string[], send: () => Promise<Result>) {
  const records = ids.map((id) => ['document', id] as const);
  const sent = afterWrites(...records).then(send);
  for (const record of records) {
    writeInTurn(record, () => sent, { refetches: [] }).catch(() => {});
  }
  return sent;
}

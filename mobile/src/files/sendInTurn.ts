import { mayHaveHappened } from '@/data/writes';
import { reasonOr } from '@/lib/errorTexts';
import type { PickedFile } from '@/lib/multipart';

/**
 * One after the other, up to the first failure. A refusal names the files that were not sent, because
 * its user would pick the others again, too. Without a response the file may have arrived.
 */
export async function sendInTurn<File extends PickedFile>(
  files: readonly File[],
  send: (file: File) => Promise<unknown>,
) {
  for (const [sent, file] of files.entries()) {
    await send(file).catch((failure: unknown) => {
      if (files.length === 1 || mayHaveHappened(failure)) throw failure;
      const left = files.slice(sent).map(({ name }) => name);
      throw new Error(`${reasonOr('Ошибка')(failure)}\nНе прикреплены: ${left.join(', ')}`);
    });
  }
}

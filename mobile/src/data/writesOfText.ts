import type { RecordName } from './keyFamilies';

/** What writes the text of a document: a save, which may outlast its card, and an AI. */
export const writesOfText = (documentId: string): RecordName[] => [
  ['document', documentId],
  ['document', documentId, 'text'],
];

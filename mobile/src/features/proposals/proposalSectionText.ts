import type { ProposalBlock, ProposalSection } from '@/api/proposalsApi';

const BULLET = /^(?:[•*-]|[0-9]+[.)])\s+/;

const isBulletLine = (line: string) => BULLET.test(line);
const stripBullet = (line: string) => line.replace(BULLET, '').trim();

function blockText(block: ProposalBlock): string {
  if (block.type === 'paragraph') return block.text ?? '';
  if (block.type === 'list') return (block.items ?? []).map((item) => `• ${item}`).join('\n');
  return '';
}

/** The section's paragraphs and lists as one editable text. */
export const sectionPlainText = (section: ProposalSection): string =>
  (section.blocks ?? []).map(blockText).filter(Boolean).join('\n\n');

/** The blocks that can't be edited as text and are carried along unchanged. */
export const preservedStructureBlocks = (section: ProposalSection): ProposalBlock[] =>
  (section.blocks ?? []).filter(({ type }) => type === 'callout' || type === 'table');

function chunkBlocks(chunk: string): ProposalBlock[] {
  const lines = chunk
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  if (lines.length === 0) return [];
  const items = lines.filter(isBulletLine).map(stripBullet);
  const plainLines = lines.filter((line) => !isBulletLine(line));
  if (plainLines.length === 0) return [{ type: 'list', items }];
  // A stray dash in running text doesn't make a list.
  if (items.length < 2 || items.length < plainLines.length) {
    return [{ type: 'paragraph', text: lines.join('\n') }];
  }
  return [
    { type: 'paragraph', text: plainLines.join('\n') },
    { type: 'list', items },
  ];
}

/** Never empty: a text without content becomes a paragraph with a dash. */
export function parsePlainToBlocks(text: string): ProposalBlock[] {
  const blocks = text.split(/\n\s*\n/).flatMap(chunkBlocks);
  return blocks.length > 0 ? blocks : [{ type: 'paragraph', text: '—' }];
}

export const applySectionPlainText = (section: ProposalSection, text: string): ProposalSection => ({
  ...section,
  blocks: [...parsePlainToBlocks(text), ...preservedStructureBlocks(section)],
});

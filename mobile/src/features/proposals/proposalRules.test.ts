import type { ProposalBlock } from '@/api/proposalsApi';
import { computeCenterCoverCrop } from './proposalBandGeometry';
import { applySectionPlainText, parsePlainToBlocks, sectionPlainText } from './proposalSectionText';
import { buildTemplateOverrideJson, overrideFromJson } from './templateOverride';

const paragraph = (text: string): ProposalBlock => ({ type: 'paragraph', text });
const list = (...items: string[]): ProposalBlock => ({ type: 'list', items });

test.each([
  [' \n ', [paragraph('—')]],
  ['1) рост\r\n2. спад', [list('рост', 'спад')]],
  ['-минус\n1.5 метра', [paragraph('-минус\n1.5 метра')]],
  ['Итог\n- один', [paragraph('Итог\n- один')]],
  ['a\nb\nc\n- d\n- e', [paragraph('a\nb\nc\n- d\n- e')]],
  ['a\nb\n- c\n* d', [paragraph('a\nb'), list('c', 'd')]],
  ['• x\nтекст\n• y', [paragraph('текст'), list('x', 'y')]],
  [' a \r\n \r\n\r\n b', [paragraph('a'), paragraph('b')]],
])('the text %j becomes blocks', (text, blocks) => {
  expect(parsePlainToBlocks(text)).toEqual(blocks);
});

test('editing a section keeps its callouts and tables, after the text', () => {
  const table: ProposalBlock = { type: 'table', rows: [['1']] };
  const callout: ProposalBlock = { type: 'callout', text: 'Важно' };
  const blocks = [table, paragraph('a'), paragraph(''), callout, list('b', 'c'), list()];
  const section = { key: 'k', title: 'Раздел', blocks };
  expect(sectionPlainText(section)).toBe('a\n\n• b\n• c');
  expect(applySectionPlainText(section, 'новое')).toEqual({
    ...section,
    blocks: [paragraph('новое'), table, callout],
  });
});

test.each([
  [4000, 3000, [0, 989, 4000, 1022]],
  [8000, 1000, [2043, 0, 3914, 1000]],
  [1000, 255, [1, 0, 998, 255]],
  [2380, 608, [0, 0, 2380, 608]],
])('an image of %i × %i is cropped around its centre', (width, height, crop) => {
  expect(Object.values(computeCenterCoverCrop(width, height))).toEqual(crop);
});

test('an override is stored with its filled fields only', () => {
  const override = { headerText: ' Шапка ', name: '  ' };
  expect(buildTemplateOverrideJson(false, override)).toEqual({ headerText: 'Шапка' });
  expect(buildTemplateOverrideJson(true, override)).toBeNull();
  expect(buildTemplateOverrideJson(false, { name: ' ' })).toBeNull();
  expect(overrideFromJson({ phone: 123, name: null, other: 'x' })).toEqual({ phone: '123' });
});

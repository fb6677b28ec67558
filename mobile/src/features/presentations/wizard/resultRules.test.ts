import { Linking } from 'react-native';
import { apiBaseUrl } from '@/platform/config';
import { qaMessage, withImage } from './resultRules';
import { openDownload } from './useResult';

test.each([
  ['image_text', null, 'text'],
  ['kpi', null, 'kpi'],
  ['image_text', 'new', 'image_text'],
  ['kpi', 'new', 'text_image'],
])('a slide of layout %s with the image %s gets the layout %s', (layout, image, expected) => {
  const slide = { id: 's', order: 1, title: '', layout, body: { note: 'x', imageFileId: 'old' } };
  expect(withImage(slide, image)).toStrictEqual({
    layout: expected,
    body: { note: 'x', ...(image && { imageFileId: image }) },
  });
});

const critical = (message: string) => ({ severity: 'critical', message });
const mild = { severity: 'warning', message: 'мелочь' };

test.each([
  [{ ok: true, issues: [mild], autofixCount: 2 }, 'QA OK (1 замечаний, autofix 2)'],
  [{ ok: false, issues: [critical('a'), mild, critical('b')] }, 'QA: a; b'],
  [{ ok: false, issues: null, status: 'blocked' }, 'QA: blocked'],
])('the quality check %j reads "%s"', (report, message) => {
  expect(qaMessage(report)).toBe(message);
});

test.each([
  ['https://files.example/a.pptx', 'https://files.example/a.pptx'],
  ['/files/a.pptx', `${apiBaseUrl()}/files/a.pptx`],
  ['intent://scan#Intent;end', null],
  ['tel:112', null],
  ['', null],
])('the download URL "%s" opens %s', async (url, opened) => {
  const openURL = jest.spyOn(Linking, 'openURL').mockReset().mockResolvedValue(true);
  const failure = await openDownload(url).catch((error: Error) => error.message);
  expect(openURL.mock.calls).toEqual(opened ? [[opened]] : []);
  expect(failure).toBe(opened ? undefined : 'Не удалось открыть файл');
});

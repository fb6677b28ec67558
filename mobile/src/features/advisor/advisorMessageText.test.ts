import {
  FILE_USER_SEPARATOR,
  formatSystemMessageContent,
  normalizeAiDateText,
  normalizeMarkdownDates,
  parseUserFileMessage,
} from './advisorMessageText';

test.each([
  ['2025-03-01 — 2025-03-15', '01.03.2025–15.03.2025'],
  ['2025-03-01-2025-03-15', '01.03.2025–15.03.2025'],
  ['с025-03-01 10:00', 'с01.03.2025 10:00'],
  ['2025-03-01 — 2025-13-15', '01.03.2025 — 2025-13-15'],
  ['2025-03-01T10:00:00Z, 125-03-01, 2025-03-32', '2025-03-01T10:00:00Z, 125-03-01, 2025-03-32'],
])('rewrites the dates of %s', (text, rewritten) => {
  expect(normalizeAiDateText(text)).toBe(rewritten);
});

test('leaves the dates in links and URLs alone', () => {
  const text = '[за 2025-03-01](/app/money?from=2025-03-01) и https://a.ru/2025-03-01, 2025-03-02';
  expect(normalizeMarkdownDates(text)).toBe(
    '[за 01.03.2025](/app/money?from=2025-03-01) и https://a.ru/2025-03-01, 02.03.2025',
  );
});

test.each([
  [
    'Итог: {"status":"done","overdueByDeadline":false,"deadlineAt":"скоро","reworkCount":0}',
    'Итог:\n\nОбновление по задаче:\n- Статус: done\n- Дедлайн: скоро\n- Просрочено по дедлайну: нет\n- Количество доработок: 0',
  ],
  [' {"reason":" "}', 'Обновление по задаче:'],
  ['{"reworkCount":1}', '{"reworkCount":1}'],
  ['{"status":"done"} всё', '{"status":"done"} всё'],
])('words the system message %s', (text, worded) => {
  expect(formatSystemMessageContent(text)).toBe(worded);
});

test('splits a question with a file at the first separator', () => {
  const content = `[Файл: а]  ${FILE_USER_SEPARATOR} что это?${FILE_USER_SEPARATOR}б`;
  expect(parseUserFileMessage(content)).toEqual({
    fileBody: '[Файл: а]',
    query: `что это?${FILE_USER_SEPARATOR}б`,
  });
});

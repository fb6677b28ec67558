import { recordToasts } from '@test/recordToasts';
import type { CorrespondenceItem } from '@/api/companyMailApi';
import type { Counterparty } from '@/api/money/counterparties';
import { toCompanyMailFields, toCompanyMailPatch } from './companyMailForm';
import { notifyInboundSyncResult } from './journal/notifyInboundSyncResult';
import { buildReplySubject, resolveComposeDefaultTo } from './mailComposeDefaults';
import { formatMailPartiesLine, mailSnippetFromHtml } from './mailFormat';
import { sanitizeMailHtml } from './mailHtml';
import { formatMailEmployeeLabel, resolveInboundFetchHint } from './mailLabels';

test.each([
  [null, ''],
  ['<script>a</script><SCRIPT src=x>b</SCRIPT>Текст', 'Текст'],
  ['<p onclick="a()" onload=b>Текст</p>', '<p>Текст</p>'],
  ['<a href="JavaScript:go()">', '<a href="go()">'],
  ['<td nowrap style="white-space: nowrap; color:red">', '<td style="color:red">'],
  ['<p style="white-space:pre">', '<p style="white-space:pre-wrap">'],
  ['<p style="white-space:pre-wrap">', '<p style="white-space:pre-wrap">'],
  ['<p style=";white-space:nowrap;;">', '<p>'],
  [`<p style='font-family:"PT Sans"'>`, '<p style="font-family:&quot;PT Sans&quot;">'],
])('sanitises %s', (html, clean) => expect(sanitizeMailHtml(html)).toBe(clean));

test.each([
  ['<p>Раз</p>два<br />три&nbsp;&amp;', 'Раз два три &amp;'],
  ['<div><img src=x></div>', ''],
  ['я'.repeat(100), 'я'.repeat(100)],
  ['я'.repeat(101), `${'я'.repeat(100)}…`],
])('snippet %#', (html, snippet) => expect(mailSnippetFromHtml(html)).toBe(snippet));

test('an e-mail full of unclosed tags does not freeze the app', () => {
  const html = '<script '.repeat(40_000);
  const startedAt = Date.now();
  expect(sanitizeMailHtml(html) === html).toBe(true);
  expect(mailSnippetFromHtml(html)).toMatch(/^<script <script/);
  expect(Date.now() - startedAt).toBeLessThan(2000);
});

test.each([
  [{ user: { name: 'Анна', email: 'a@x.ru' }, position: 'Директор' }, 'Анна (a@x.ru)'],
  [{ userName: ' Анна ', position: 'Директор' }, 'Анна — Директор'],
  [{ user: { email: 'a@x.ru' }, position: 'Директор' }, 'a@x.ru'],
  [{ position: 'Директор' }, 'Сотрудник — Директор'],
  [{ user: null }, 'Сотрудник'],
])('labels %j', (profile, label) => expect(formatMailEmployeeLabel(profile)).toBe(label));

test.each([
  [
    { direction: 'inbound', fromEmail: 'a@x.ru', mailboxUserName: 'Ия' },
    'a@x.ru → b@x.ru · ящик Ия',
  ],
  [{ direction: 'outbound', authorName: 'Ия', mailboxUserName: 'Ия' }, '— → b@x.ru · Ия'],
] as const)('parties of %j', (email, line) =>
  expect(formatMailPartiesLine({ toEmail: 'b@x.ru', ...email })).toBe(line),
);

test.each([
  [{ imapConfigured: false, receiveReady: true }, /^Администратор должен/],
  [{ receiveReady: true }, /^null$/],
  [{ syncMailboxUserId: 'u2' }, /^null$/],
  [{ mailMode: 'per_user_required', isOwnerOrAdmin: true }, /^Подключите/],
  [{ isOwnerOrAdmin: true }, /^Настройте/],
  [{}, /^Попросите/],
])('hint for %j', (state, hint) => {
  const base = { imapConfigured: true, receiveReady: false, isOwnerOrAdmin: false };
  expect(String(resolveInboundFetchHint({ ...base, ...state }))).toMatch(hint);
});

test.each([
  ['RE: Смета', 'RE: Смета'],
  ['re:Смета', 'Re: re:Смета'],
  [' ', 'Re: Без темы'],
])('replies to «%s»', (subject, reply) => expect(buildReplySubject(subject)).toBe(reply));

test('the default recipient is the given one, the counterparty, or the newest single address', () => {
  const correspondenceItems = [
    { direction: 'outbound', toEmail: 'old@x.ru', createdAt: '2026-01-01' },
    { direction: 'inbound', fromEmail: 'new@x.ru', createdAt: '2026-01-02' },
    { direction: 'outbound', toEmail: 'a@x.ru b@x.ru', createdAt: '2026-01-03' },
  ] as CorrespondenceItem[];
  const counterparty = { contactInfo: { email: 'firm@x.ru' } } as Counterparty;
  const all = { counterparty, correspondenceItems };
  expect(resolveComposeDefaultTo({ ...all, explicit: ' me@x.ru ' })).toBe('me@x.ru');
  expect(resolveComposeDefaultTo({ ...all, explicit: 'нет' })).toBe('firm@x.ru');
  expect(resolveComposeDefaultTo({ correspondenceItems })).toBe('new@x.ru');
  expect(resolveComposeDefaultTo({ explicit: ' ' })).toBeUndefined();
});

test.each([
  [{ alreadyRunning: true, imported: 1 }, /^Синхронизация уже/, false],
  [
    { imported: 2, skippedUnrelated: 3, receiveSource: 'company' },
    /: 2, пропущено 3 не из переписки \(общий ящик\)$/,
    true,
  ],
  [{ repairedDuplicates: 1 }, /у 1 письма$/, true],
  [{ repairedDuplicates: 4 }, /у 4 писем$/, true],
  [{ skippedUnrelated: 3 }, /^Новых писем нет\. Пропущено 3/, false],
  [{ imported: null }, /^Новых писем нет$/, false],
])('reports the sync result %j', (result, text, alsoInBackground) => {
  const toasts = recordToasts();
  notifyInboundSyncResult(result);
  notifyInboundSyncResult(result, true);
  expect(toasts).toEqual(Array(alsoInBackground ? 2 : 1).fill(expect.stringMatching(text)));
});

test('empty numbers keep their defaults, and unreadable ones are refused', () => {
  const fields = toCompanyMailFields({});
  const emptied = { ...fields, smtpPort: '', imapPort: ' ', imapPollIntervalSec: '0' };
  expect(toCompanyMailPatch(emptied)).toMatchObject({
    smtpPort: null,
    imapPort: 993,
    imapPollIntervalSec: 300,
    smtpPassword: undefined,
  });
  for (const name of ['smtpPort', 'imapPort', 'imapPollIntervalSec']) {
    expect(() => toCompanyMailPatch({ ...fields, [name]: '46s' })).toThrow(/целым числом/);
  }
});

/*
 * Checks the requests behind the proposal calls against a fake backend: the order and escaping of
 * filters, an empty prompt, and the form that carries a recipient's logo.
 */
import { fakeBackend } from '@test/fakeBackend';
import { generateProposalText, listProposals, uploadProposalRecipientLogo } from './proposalsApi';

/**
 * A tuple in the order URI, name, type, so `...logo` fills three arguments and the flag can
 * follow.
 */
const logo = ['file:///logo.png', 'logo.png', 'image/png'] as const;
/**
 * The outer name is that of the form field, the inner one that of the file.
 */
const logoPart = {
  name: 'file',
  value: { uri: 'file:///logo.png', name: 'logo.png', type: 'image/png' },
};

// The flag is expected as the text 'false' or 'true', since it travels as a form field and is sent
// even when it isn't set.
test.each<[string, () => Promise<unknown>, object]>([
  ['a list without filters has no query', () => listProposals(), { path: '/proposals' }],
  [
    'filters go in a fixed order, empty ones stay out',
    () => listProposals({ limit: 20, projectId: '', dealId: 'a&b' }),
    { path: '/proposals?dealId=a%26b&limit=20' },
  ],
  [
    'an empty wish is no wish',
    () => generateProposalText('p/1', '', { singleCta: 'Звонок' }),
    { path: '/proposals/p%2F1/generate-text', body: { aiMemo: { singleCta: 'Звонок' } } },
  ],
  [
    "a recipient's logo stays on this proposal",
    () => uploadProposalRecipientLogo('1', ...logo),
    { body: { fields: [logoPart, { name: 'saveToCounterparty', value: 'false' }] } },
  ],
  [
    'unless the counterparty is to keep it',
    () => uploadProposalRecipientLogo('1', ...logo, true),
    { body: { fields: [logoPart, { name: 'saveToCounterparty', value: 'true' }] } },
  ],
])('%s', async (_, send, request) => {
  const calls = fakeBackend(() => ({}));
  await send();
  // The array must hold exactly one call, but just the fields named in the row are compared.
  expect(calls).toMatchObject([request]);
});

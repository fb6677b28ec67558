import { requestOf } from '@test/requestOf';
import {
  getAdvisorLimits,
  listAdvisorMessages,
  listAdvisorSignals,
  sendAdvisorMessageWithFile,
} from './advisorApi';

const file = { uri: 'file:///tmp/plan.pdf', name: 'plan.pdf' };
const fileField = ['file', { ...file, type: 'application/octet-stream' }];
const context = { currentSection: 'advisor', clientTimezone: 'Europe/Moscow' } as const;

test.each([
  ['GET /advisor/limits', () => getAdvisorLimits(), undefined],
  ['GET /advisor/signals?dismissed=false', () => listAdvisorSignals(false), undefined],
  [
    'GET /advisor/dialogs/a%2Fb%20c/messages?limit=50&offset=0',
    () => listAdvisorMessages('a/b c'),
    undefined,
  ],
  [
    'POST /advisor/message-with-file',
    () => sendAdvisorMessageWithFile({ message: '', file }),
    [fileField, ['message', '']],
  ],
  [
    'POST /advisor/message-with-file',
    () => sendAdvisorMessageWithFile({ context, conversationId: 'd1', message: 'Что тут?', file }),
    [
      fileField,
      ['message', 'Что тут?'],
      ['conversationId', 'd1'],
      ['context', JSON.stringify(context)],
    ],
  ],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});

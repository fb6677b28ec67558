import { fakeBackend } from '@test/fakeBackend';
import { transcribeVoice } from './voiceTranscribeApi';

const recording = { audioBase64: 'AAAA', mimeType: 'audio/mp4' };
const queued = { mode: 'async', jobId: 'j/1' };

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Transcribes against a backend that gives the responses in turn, the last one for ever. */
async function transcribe(...responses: object[]) {
  const calls = fakeBackend(() => ({
    body: responses.length > 1 ? responses.shift() : responses[0],
  }));
  const heard = transcribeVoice(recording).then(
    ({ text }) => text,
    (error: Error) => error.message,
  );
  await jest.advanceTimersByTimeAsync(250_000);
  return { heard: await heard, calls };
}

test.each([
  ['at once', 'привет', [{ text: ' привет ' }]],
  ['at once, without speech', '', [{ text: '  ' }]],
  ['async without a job', '', [{ mode: 'async' }]],
  ['by a job', 'привет', [queued, { status: 'running' }, { status: 'done', text: ' привет ' }]],
  [
    'by a job, without speech',
    'Не удалось распознать речь.',
    [queued, { status: 'done', text: ' ' }],
  ],
  ['by a failed job', 'Шум', [queued, { status: 'failed', error: 'Шум' }]],
  ['by a job that failed silently', 'Ошибка распознавания.', [queued, { status: 'failed' }]],
])('responds %s', async (_, heard, responses) => {
  expect((await transcribe(...responses)).heard).toBe(heard);
});

test('a job that never ends is given up after four minutes', async () => {
  const { heard, calls } = await transcribe(queued, { status: 'running' });
  expect(heard).toContain('слишком много времени');
  expect(calls[1]?.path).toBe('/ai/voice/transcribe/jobs/j%2F1');
  expect(calls).toHaveLength(1 + 240_000 / 1500);
});

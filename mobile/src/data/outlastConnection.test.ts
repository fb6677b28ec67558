import { NoResponseError } from '@/lib/http';
import { outlastConnection } from './outlastConnection';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const OLD = { text: 'old' };
const NEW = { text: 'new' };

/** Loses the job's response, while the server needs so many seconds for it. */
async function loseResponse(secondsOfWork: number) {
  const doneAt = Date.now() + secondsOfWork * 1000;
  const job = async () => {
    await new Promise((resolve) => setTimeout(resolve, 20_000));
    throw new NoResponseError('POST');
  };
  const read = jest.fn(async () => {
    // The connection is back only after a while.
    if (read.mock.calls.length === 2) throw new NoResponseError('GET');
    return Date.now() < doneAt ? { ...OLD } : NEW;
  });
  const outcome = outlastConnection(job, read).catch((failure: Error) => failure.name);
  await jest.advanceTimersByTimeAsync(220_000);
  return outcome;
}

test('a job that ends after its connection broke still brings its outcome', async () => {
  expect(await loseResponse(70)).toBe(NEW);
});

test('a job that brings nothing new is given up', async () => {
  expect(await loseResponse(Number.POSITIVE_INFINITY)).toBe('NoResponseError');
});

test('a refusal is reported at once', async () => {
  const refusal = new Error('Лимит исчерпан');
  const job = () => Promise.reject(refusal);
  await expect(outlastConnection(job, async () => OLD)).rejects.toBe(refusal);
});

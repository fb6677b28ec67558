import assert from 'node:assert/strict';
import { test } from 'node:test';
import { jobState } from './jobs';

test('a job passes through its steps and then stays finished', (t) => {
  const start = '2026-05-01T10:00:00.000Z';
  const end = '2026-05-01T10:00:04.000Z';
  const now = t.mock.method(Date, 'now');
  for (const [elapsed, status, percent, finishedAt] of [
    [-5, 'queued', 0, null],
    [1_000, 'running', 25, null],
    [4_000, 'succeeded', 100, end],
    [60_000, 'succeeded', 100, end],
  ] as const) {
    now.mock.mockImplementation(() => Date.parse(start) + elapsed);
    const state = jobState(start, { queued: 1_000, running: 3_000 }, 'succeeded');
    assert.deepEqual(state, { status, percent, finishedAt });
  }
});

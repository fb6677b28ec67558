/**
 * The state of a polled job, computed from the time since its start, so that no timer is needed.
 * `steps` lists each status with the milliseconds it lasts; after them the job has `finalStatus`.
 */
export function jobState<Step extends string, Final extends string>(
  startedAt: string,
  steps: Record<Step, number>,
  finalStatus: Final,
): { status: Step | Final; percent: number; finishedAt: string | null } {
  const start = Date.parse(startedAt);
  const elapsed = Math.max(0, Date.now() - start);
  const durations = Object.entries(steps) as [Step, number][];
  const total = durations.reduce((sum, [, duration]) => sum + duration, 0);
  let stepEnd = 0;
  for (const [status, duration] of durations) {
    stepEnd += duration;
    if (elapsed < stepEnd) {
      return { status, percent: Math.floor((100 * elapsed) / total), finishedAt: null };
    }
  }
  return { status: finalStatus, percent: 100, finishedAt: new Date(start + total).toISOString() };
}

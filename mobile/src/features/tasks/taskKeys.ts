/** The query keys of tasks. `all` covers every list and every summary. */
export const taskKeys = {
  all: ['tasks'],
  list: (...filter: unknown[]) => ['tasks', ...filter],
  summary: (...filter: unknown[]) => ['tasks', 'summary', ...filter],
  one: (taskId: string | null) => ['task', taskId],
  processContext: (taskId: string | null) => ['taskProcessContext', taskId],
};

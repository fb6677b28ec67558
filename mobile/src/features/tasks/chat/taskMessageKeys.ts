/** Every chat, one task's chat, one page of it; and the newest message, which the task list shows. */
export const taskMessageKeys = {
  all: ['taskMessages'] as const,
  chat: (taskId: string) => ['taskMessages', taskId] as const,
  page: (taskId: string | null, fromStart: boolean) => ['taskMessages', taskId, fromStart] as const,
  last: (taskId: string) => ['taskLastMessage', taskId] as const,
};

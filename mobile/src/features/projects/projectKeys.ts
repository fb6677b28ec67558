export const projectKeys = {
  browse: (includeArchived: boolean) => ['projects', 'browse', includeArchived],
  detail: (id: string) => ['projects', 'detail', id],
  members: (id: string) => ['projects', id, 'members'],
  tasks: (id: string, status: string, page: number) => ['tasks', 'byProject', id, status, page],
  documents: (id: string) => ['documents', 'byProject', id],
  operations: (id: string) => ['money', 'operations', 'byProject', id],
};

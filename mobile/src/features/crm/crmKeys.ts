export const crmKeys = {
  all: ['crm'],
  pipelines: ['crm', 'pipelines'],
  contacts: ['crm', 'contacts'],
  /** Also the prefix of the contact's tasks, comments and history. */
  contact: (id: string) => ['crm', 'contact', id],
  tasks: (id: string) => ['crm', 'contact', id, 'tasks'],
  comments: (id: string) => ['crm', 'contact', id, 'comments'],
  history: (id: string) => ['crm', 'contact', id, 'history'],
  insights: (id: string) => ['crm', 'insights', id],
  linkableDeals: ['money', 'deals', 'crm-linkable'],
};

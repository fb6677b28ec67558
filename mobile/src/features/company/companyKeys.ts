export const companyKeys = {
  list: ['companies'],
  /** Also covers the hosted settings sections and the disk. */
  all: ['company'],
  one: (id: string | null) => ['company', id],
  invitations: ['companyInvitations'],
  deletionRequests: ['dataDeletionRequests'],
} as const;

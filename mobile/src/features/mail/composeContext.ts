/** What a new e-mail is filed under, and what its form starts with. */
export type ComposeContext = {
  crmContactId?: string | null;
  counterpartyId?: string | null;
  dealId?: string | null;
  projectId?: string | null;
  /** The server attaches this proposal's PDF. */
  proposalId?: string | null;
  /** May arrive after the composer has opened. */
  defaultTo?: string | null;
  defaultSubject?: string | null;
  /** When it is not empty, templates fill nothing. */
  defaultBodyHtml?: string | null;
  inReplyToEmailId?: string | null;
};

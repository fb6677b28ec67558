/** What a host already knows of a new deal. */
export type DealWizardPrefill = {
  name?: string;
  counterpartyId?: string;
  goodsRef?: string;
  ownerUserId?: string;
};

export type DealWizardProps = {
  open: boolean;
  onClose: () => void;
  /** What the host's own lists are filtered by: a new deal begins with it, and a choice changes it. */
  legalEntityId: string;
  onLegalEntityChange: (id: string) => void;
  mode?: 'create' | 'edit';
  initialDealId?: string | null;
  createPrefill?: DealWizardPrefill | null;
  /** When given, it is awaited and `onNavigateToDealsRegistry` is not called. */
  onCommittedDealId?: ((dealId: string) => Promise<void>) | null;
  onNavigateToDealsRegistry?: () => void;
};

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
  /** The host owns the deal's legal entity, since its own lists are filtered by it. */
  legalEntityId: string;
  onLegalEntityChange: (id: string) => void;
  mode?: 'create' | 'edit';
  initialDealId?: string | null;
  createPrefill?: DealWizardPrefill | null;
  /** When given, it is awaited and `onNavigateToDealsRegistry` is not called. */
  onCommittedDealId?: ((dealId: string) => Promise<void>) | null;
  onNavigateToDealsRegistry?: () => void;
};

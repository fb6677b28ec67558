import type { DealStatus } from '@/api/money/deals';
import type { EmployeeProfile } from '@/api/people/profiles';

/** What a host already knows of a new deal. */
export type DealWizardPrefill = {
  name?: string;
  counterpartyId?: string;
  goodsRef?: string;
  ownerUserId?: string;
};

type Named = { id: string; name: string };

export type DealWizardProps = {
  open: boolean;
  onClose: () => void;
  /** The deal's legal entity is the host's, which shows its own lists by it. */
  legalEntityId: string;
  legalEntities: Named[];
  onLegalEntityChange: (id: string) => void;
  counterparties: Named[];
  dealStatuses: DealStatus[];
  employees: EmployeeProfile[];
  profileUserId?: string;
  mode?: 'create' | 'edit';
  initialDealId?: string | null;
  createPrefill?: DealWizardPrefill | null;
  /** Gets the committed deal in place of the way to the registry. */
  onCommittedDealId?: ((dealId: string) => Promise<void>) | null;
  onNavigateToDealsRegistry?: () => void;
};

import { View } from 'react-native';
import type { Deal } from '@/api/money/deals';
import { CorrespondenceListSection } from '@/features/mail/CorrespondenceListSection';
import { PresentationEntitySectionMobile } from '@/features/presentations/PresentationEntitySectionMobile';
import { ProposalListSection } from '@/features/proposals/ProposalListSection';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { PageCards } from '@/uiVisibility/pageCardContext';
import { DealDocumentsCard } from './DealDocumentsCard';
import type { DealsRegistry } from './useDealsRegistry';

/** Everything that belongs to the unfolded deal. */
export function DealPanel({ m, deal }: { m: DealsRegistry; deal: Deal }) {
  const { colors } = useAppTheme();
  const { id: dealId, name } = deal;
  const counterpartyId = deal.counterpartyId || null;
  return (
    // The sections keep their titles and fold, though the deals screen shows one card at a time.
    <PageCards value={null}>
      <View style={stylesOf(colors).panel}>
        <ProposalListSection
          canWrite={m.canWriteDeals}
          dealId={dealId}
          counterpartyId={counterpartyId}
          defaultTitle={name ? `Коммерческое предложение по сделке «${name}»` : undefined}
        />
        {counterpartyId && <PresentationEntitySectionMobile counterpartyId={counterpartyId} />}
        <CorrespondenceListSection
          canWrite={m.canWriteDeals}
          showComposeButton
          dealId={dealId}
          counterpartyId={counterpartyId ?? undefined}
          initialEmailId={m.highlightEmailId}
          storageKey={`deal-mail-${dealId}`}
          composeContext={{ dealId, counterpartyId }}
        />
        <DealDocumentsCard m={m} />
      </View>
    </PageCards>
  );
}

const stylesOf = themedStyles((colors) => ({
  panel: { gap: space.m, paddingLeft: space.s, borderLeftWidth: 2, borderColor: colors.brand400 },
}));

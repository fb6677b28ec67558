import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { useAuthProfile } from '@/session/useAuthProfile';
import { CompanyStorageSummaryMobile } from './CompanyStorageSummaryMobile';

export function CompanyStorageSectionMobile() {
  const { profile } = useAuthProfile();
  if (!profile?.isOwnerOrAdmin) return null;
  return (
    <CollapsibleSection title="Хранилище компании" storageKey="company-storage" initialOpen>
      <CompanyStorageSummaryMobile showOpenDiskLink />
    </CollapsibleSection>
  );
}

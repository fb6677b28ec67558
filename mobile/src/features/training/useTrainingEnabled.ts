import { getTrainingModuleEnabled } from '@/access/companySettings';
import { useAuthProfile } from '@/session/useAuthProfile';

export const useTrainingEnabled = () =>
  getTrainingModuleEnabled(useAuthProfile().profile?.companySettings);

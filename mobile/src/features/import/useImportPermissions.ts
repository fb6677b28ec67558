import { useModuleAccess } from '@/access/useModuleAccess';
import type { ImportSessionStatus } from '@/api/importApi';
import type { ImportReview } from './useImportReview';
import type { ImportSessionState } from './useImportSession';
import type { ImportSteps } from './useImportSteps';

export type ImportPermissions = ReturnType<typeof useImportPermissions>;

/** What the user may do next: by their rights, the session's status and what is running. */
export function useImportPermissions(
  { kind, sessionStatus, sessionQ, lastParse, isCommitted }: ImportSessionState,
  { uploadM }: ImportSteps,
  { patchMappingsM, resolveM }: ImportReview,
) {
  const { canWriteModule } = useModuleAccess();
  const canWriteFin = canWriteModule('finance');
  const canWriteCrm = canWriteModule('crm');
  const canWriteInv = canWriteModule('inventory');

  const statusIs = (...statuses: ImportSessionStatus[]) =>
    statuses.some((status) => status === sessionStatus);
  const isInventory = kind === 'inventory_v1';
  const kindWriteBlocked = !(kind === 'crm_v1' ? canWriteCrm : canWriteFin);
  const parseHasErrors = (lastParse?.errors.length ?? 0) > 0;
  // A commit now would import the previous file, by the previous mapping, or skip a resolved row.
  const isInputChanging = uploadM.isPending || patchMappingsM.isPending || resolveM.isPending;
  // After a failed upload the screen names the new file, but the session holds the previous one.
  const hasUploadFailed = uploadM.error !== null;
  // The status on screen may be from before a commit that has gone through.
  const isStatusInDoubt = sessionQ.isError || sessionQ.isFetching;

  return {
    isReadOnly: !canWriteFin && !canWriteCrm,
    kindWriteBlocked,
    parseHasErrors,
    canAnalyze: statusIs('parsed'),
    canMap: statusIs('parsed', 'analyzed'),
    canBuildPreview: statusIs('parsed', 'analyzed', 'mapped'),
    canCommit:
      !kindWriteBlocked &&
      (!isInventory || canWriteInv) &&
      !parseHasErrors &&
      !isInputChanging &&
      !hasUploadFailed &&
      !isStatusInDoubt &&
      statusIs('parsed', 'preview_ready', 'awaiting_user', 'commit_failed'),
    canRollback: isCommitted && isInventory && canWriteFin && canWriteInv,
    canRollbackSession: isCommitted && canWriteFin,
  };
}

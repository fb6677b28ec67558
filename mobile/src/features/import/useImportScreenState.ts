import { useModuleAccess } from '@/access/useModuleAccess';
import type { ImportSessionStatus } from '@/api/importApi';
import { useImportReview } from './useImportReview';
import { useImportSession } from './useImportSession';
import { useImportSteps } from './useImportSteps';

export type ImportScreenState = ReturnType<typeof useImportScreenState>;

/** Mounted only for a user who may read finance or CRM. */
export function useImportScreenState() {
  const { canWriteModule } = useModuleAccess();
  const canWriteFin = canWriteModule('finance');
  const canWriteCrm = canWriteModule('crm');
  const canWriteInv = canWriteModule('inventory');

  const session = useImportSession();
  const steps = useImportSteps(session);
  const review = useImportReview(session);

  const { kind, sessionStatus, lastParse, isCommitted } = session;
  const statusIs = (...statuses: ImportSessionStatus[]) =>
    statuses.some((status) => status === sessionStatus);
  const isInventory = kind === 'inventory_v1';
  const kindWriteBlocked = !(kind === 'crm_v1' ? canWriteCrm : canWriteFin);
  const parseHasErrors = (lastParse?.errors.length ?? 0) > 0;
  // A commit now would import the previous file, or by the previous mapping.
  const isInputChanging = steps.uploadM.isPending || review.patchMappingsM.isPending;
  // After a failed upload the screen names the new file, but the session holds the previous one.
  const hasUploadFailed = steps.uploadM.error !== null;
  // The status on screen may be from before a commit that has gone through.
  const isStatusInDoubt = session.sessionQ.isError || session.sessionQ.isFetching;

  return {
    ...session,
    ...steps,
    ...review,
    isReadOnly: !canWriteFin && !canWriteCrm,
    kindWriteBlocked,
    parseHasErrors,
    isFinished: statusIs('committed', 'rolled_back'),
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

import { useQuery } from '@tanstack/react-query';
import { createMemberEditorModuleAccess, type RoleInCompany } from '@/access/moduleAccess';
import { getMemberAccess, type MemberAccess, patchMemberAccess } from '@/api/peopleApi';
import { ChangedMeanwhileError } from '@/data/layOver';
import { useRecordForm } from '@/data/useRecordForm';
import { ApiRequestError } from '@/lib/apiClient';
import { memberAccessQuery } from '../peopleKeys';
import { accessBody, editableRights, hasModuleRights } from '../roles';

const toFields = (access: MemberAccess) => ({
  draftRole: access.roleInCompany,
  draftAccess: editableRights(access),
});

/** A member's role and rights. `role` is shown until they have loaded. */
export function useAccessForm(userId: string, isEnabled: boolean, role: RoleInCompany) {
  const memberAccessQ = useQuery({
    ...memberAccessQuery(userId),
    enabled: isEnabled && userId !== '',
  });
  const { error } = memberAccessQ;
  /** Their card stays, but there are no rights to read or to save. */
  const isExcluded = error instanceof ApiRequestError && error.status === 404;
  const form = useRecordForm({
    record: ['employee', userId],
    query: memberAccessQ,
    toFields,
    empty: { draftRole: role, draftAccess: createMemberEditorModuleAccess() },
  });
  // What was changed for somebody excluded meanwhile can't be saved, so leaving it needs no question.
  const accessForm = {
    ...form,
    // Without an account there is nothing to load, and the rights are for an invitation.
    isLoaded: form.isLoaded || userId === '',
    hasUnsent: () => !isExcluded && form.hasUnsent(),
  };
  /** Within an action of this employee. */
  const saveAccess = () => {
    const { draftRole: shownRole } = form.getValues();
    return form.saveAll(
      () => getMemberAccess(userId),
      ({ draftRole, draftAccess }) => {
        // A colleague has just made them an administrator, for whom the rights in sight don't count.
        if (hasModuleRights(shownRole) && !hasModuleRights(draftRole)) {
          throw new ChangedMeanwhileError();
        }
        return accessBody(draftRole, draftAccess);
      },
      (body) => patchMemberAccess(userId, body),
    );
  };
  return { memberAccessQ, isExcluded, accessForm, saveAccess };
}

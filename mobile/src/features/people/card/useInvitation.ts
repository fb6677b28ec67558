import { createMemberEditorModuleAccess, type RoleInCompany } from '@/access/moduleAccess';
import { createInvitation } from '@/api/companyApi';
import { createOnce } from '@/data/createOnce';
import { useAction } from '@/data/useAction';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { buildInviteLink } from '@/lib/buildInviteLink';
import { notifyInfo } from '@/toast';
import { accessBody, hasModuleRights } from '../roles';
import type { EmployeeCardForm } from './useEmployeeCardForm';

type InviteRole = Exclude<RoleInCompany, 'owner'>;

export type LatestInvitation = { role: InviteRole; link: string };

/** It outlives the card: the link stays in sight, whichever card is opened next. */
export const NO_INVITATION: LatestInvitation = { role: 'employee', link: '' };

/** Invites the e-mail of the card form, with the rights of whichever grid the form shows. */
export function useInvitation(
  card: EmployeeCardForm,
  { role, link }: LatestInvitation,
  change: (change: Partial<LatestInvitation>) => void,
) {
  const inviteForm = useRecordForm({
    record: ['companyInvitation', 'of', card.newEmployeeUserId],
    empty: { inviteModuleAccessDraft: createMemberEditorModuleAccess() },
  });
  const cardRole = useFormValue(card.accessForm, 'draftRole');
  // Somebody excluded has no rights of their own to show, but may be invited again.
  const showCompanyModuleMatrix = !card.isExcluded && hasModuleRights(cardRole);
  const sendsRights = hasModuleRights(role);
  const isInviteWaiting = sendsRights && !card.areRightsKnown;

  const createInviteM = useAction(
    async (invitation: Parameters<typeof createInvitation>[0]) => {
      if (!invitation.email) throw new Error('Укажите email сотрудника');
      if (isInviteWaiting) throw new Error('Права сотрудника ещё не загружены');
      // The rights stay: the next person would get all of them unasked.
      const { token } = await inviteForm.submit(() => createInvitation(invitation), { clear: [] });
      if (!token) return;
      change({ link: buildInviteLink(token) });
      notifyInfo('Приглашение создано');
    },
    { record: ['companyInvitation'] },
  );

  // Read at the tap: the card may be closed, and its forms empty, when the invitation's turn comes.
  const createInvite = () => {
    const rights = showCompanyModuleMatrix
      ? card.accessForm.getValues().draftAccess
      : inviteForm.getValues().inviteModuleAccessDraft;
    const invitation = {
      email: card.cardForm.getValues().newEmployeeEmail.trim(),
      ...accessBody(role, rights),
      roleInCompany: role,
    };
    // Not the form's attempts: each employee has a form of their own.
    const attempts = { isUnanswered: () => createInviteM.isUnanswered(invitation) };
    createOnce(attempts, () => createInviteM.mutate(invitation));
  };

  return {
    inviteForm,
    newEmployeeInviteRole: role,
    setNewEmployeeInviteRole: (next: InviteRole) => change({ role: next }),
    showCompanyModuleMatrix,
    showInviteOnlyModuleMatrix: sendsRights && !showCompanyModuleMatrix,
    isInviteWaiting,
    // On a slow network the next person would be sent the link of the one before.
    latestInviteLink: createInviteM.isPending ? '' : link,
    isInviting: createInviteM.isPending,
    createInvite,
  };
}

export type Invitation = ReturnType<typeof useInvitation>;

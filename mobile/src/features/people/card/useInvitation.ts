import { createMemberEditorModuleAccess, type RoleInCompany } from '@/access/moduleAccess';
import { createInvitation } from '@/api/companyApi';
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
  const showCompanyModuleMatrix = hasModuleRights(useFormValue(card.accessForm, 'draftRole'));
  const sendsRights = hasModuleRights(role);
  const isInviteWaiting = sendsRights && !card.areRightsKnown;

  const createInviteM = useAction(
    async () => {
      const email = card.cardForm.getValues().newEmployeeEmail.trim();
      if (!email) throw new Error('Укажите email сотрудника');
      if (isInviteWaiting) throw new Error('Права сотрудника ещё не загружены');
      const { token } = await inviteForm.submit(({ inviteModuleAccessDraft }) => {
        const rights = showCompanyModuleMatrix
          ? card.accessForm.getValues().draftAccess
          : inviteModuleAccessDraft;
        return createInvitation({ email, ...accessBody(role, rights), roleInCompany: role });
      });
      if (!token) return;
      change({ link: buildInviteLink(token) });
      notifyInfo('Приглашение создано');
    },
    { record: ['companyInvitation'] },
  );

  return {
    inviteForm,
    newEmployeeInviteRole: role,
    setNewEmployeeInviteRole: (next: InviteRole) => change({ role: next }),
    showCompanyModuleMatrix,
    showInviteOnlyModuleMatrix: sendsRights && !showCompanyModuleMatrix,
    isInviteWaiting,
    latestInviteLink: link,
    createInviteM,
  };
}

export type Invitation = ReturnType<typeof useInvitation>;

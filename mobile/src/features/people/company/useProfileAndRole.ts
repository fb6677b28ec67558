import { type EmployeeProfile, updateEmployeeRole } from '@/api/peopleApi';
import { remaining } from '@/data/formEdits';
import { leaveForm, useAskOnClose } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { useKeptState } from '@/navigation/useKeptState';
import { notifyInfo } from '@/toast';
import { readProfile, saveProfile, whatStays } from '../peopleWrites';
import { roleOf } from '../roles';
import type { PeopleDirectory } from '../usePeopleDirectory';

const toFields = (profile: EmployeeProfile | undefined) => ({
  profilePosition: profile?.position ?? '',
  profileStatus: profile?.status ?? 'active',
  profileRoleInCompany: roleOf(profile),
});

const REFUSALS = { profilePosition: 'должность' };

export function useProfileAndRole(s: PeopleDirectory) {
  const [userId, setUserId] = useKeptState('profileAndRole/userId', () => '');
  const record = ['employee', userId] as const;
  const profileForm = useRecordForm({
    record,
    keptAs: 'profileAndRole/form',
    query: {
      data: s.profileByUserId.get(userId),
      dataUpdatedAt: s.employeeProfilesQ.dataUpdatedAt,
    },
    toFields,
    empty: toFields(undefined),
    refusals: REFUSALS,
  });
  useAskOnClose('profileAndRole', profileForm);

  const upsertProfileM = useAction(
    async () => {
      const changes = profileForm.getChanges();
      // One save for both requests: a role that has yet to be sent would count as unsaved text.
      const stored = await profileForm.saveChanges(
        ({ profilePosition, profileStatus, profileRoleInCompany: roleInCompany }) => ({
          position: profilePosition || undefined,
          status: profileStatus,
          roleInCompany,
        }),
        async ({ roleInCompany, ...change }) => {
          const profile = remaining(change) && (await saveProfile({ userId, ...change }));
          if (roleInCompany) await updateEmployeeRole(userId, roleInCompany);
          return profile;
        },
        { check: () => readProfile(userId) },
      );
      const kept = whatStays({ profilePosition: 'Должность' }, changes, {
        profilePosition: stored?.position,
      });
      notifyInfo(['Профиль и роль сотрудника обновлены', kept].filter(Boolean).join('\n'));
    },
    { record, saves: profileForm },
  );
  const setProfileUserId = (id: string) =>
    id === userId || leaveForm(profileForm, () => setUserId(id));
  return { profileUserId: userId, setProfileUserId, profileForm, upsertProfileM };
}

import { useMemberAccess } from './access/useMemberAccess';
import { useCopyApplication } from './card/useCopyApplication';
import { useEmployeeCardForm } from './card/useEmployeeCardForm';
import { useInvitation } from './card/useInvitation';
import { useStaffingForm } from './staffing/useStaffingForm';
import type { PeopleDirectory } from './usePeopleDirectory';

/** The forms of the people screen. They live here because hidden blocks and the closed card unmount. */
export function usePeopleRestState(s: PeopleDirectory) {
  const card = useEmployeeCardForm(s);
  const invitation = useInvitation(card);
  const staffing = useStaffingForm(s);
  const copies = useCopyApplication(s, staffing.staffingForm);
  const access = useMemberAccess(s);
  return { ...card, ...invitation, ...staffing, ...copies, ...access };
}

export type PeopleRestState = ReturnType<typeof usePeopleRestState>;

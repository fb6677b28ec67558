import { useModuleAccess } from '@/access/useModuleAccess';
import { useEmployees, useLegalEntities } from '@/data/directories';
import { useList } from '@/data/useList';
import { employeeChoicesOf } from '@/format/peopleLabels';
import { useAuthProfile } from '@/session/useAuthProfile';
import { classifyHrDocuments, listAllPeopleDocumentsPages } from './hrDocuments';
import { peopleKeys, staffingUnitsQuery } from './peopleKeys';

/** The user's rights and the lists that the blocks share. `hasForms`: the card or staffing shows. */
export function usePeopleDirectory(hasForms: boolean) {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const isOwnerOrAdmin = profile?.isOwnerOrAdmin ?? false;
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  const needsLists = isOwnerOrAdmin && hasForms;

  const employees = useEmployees(isManagerOrAbove);
  const legalEntities = useLegalEntities(needsLists);
  const units = useList(staffingUnitsQuery, needsLists);
  const documents = useList(
    { queryKey: [...peopleKeys.documents, 'all'], queryFn: listAllPeopleDocumentsPages },
    needsLists,
  );
  const profileByUserId = new Map(employees.items.map((one) => [String(one.userId), one]));

  return {
    myId: profile?.user?.id ?? '',
    myRole: profile?.roleInCompany,
    isOwnerOrAdmin,
    isManagerOrAbove,
    canWritePeople: canWriteModule('people'),
    canWriteProjects: canReadModule('projects') && canWriteModule('projects'),
    employeeProfilesQ: employees.query,
    employeeProfilesList: employees.items,
    profileByUserId,
    employeeChoices: employeeChoicesOf(employees.items),
    staffingUnitsQ: units.query,
    staffingUnitsList: units.items,
    legalEntitiesQ: legalEntities.query,
    legalEntitiesList: legalEntities.items,
    docsQ: documents.query,
    ...classifyHrDocuments(documents.items, units.items),
  };
}

export type PeopleDirectory = ReturnType<typeof usePeopleDirectory>;

import { listTrainingMaterials, listTrainingSectionsAdmin } from '@/api/trainingApi';

export const trainingKeys = {
  all: ['training'],
  mySections: ['training', 'my-sections'],
  materials: (sectionId: string) => ['training', 'materials', sectionId],
  staffingSections: (unitId: string) => ['training', 'staffing-sections', unitId],
  memberSections: (userId: string) => ['training', 'member-sections', userId],
};

export const allSectionsQuery = {
  queryKey: ['training', 'sections', 'admin'],
  queryFn: listTrainingSectionsAdmin,
};

export const materialsQuery = (sectionId: string, admin: boolean) => ({
  queryKey: [...trainingKeys.materials(sectionId), admin ? 'admin' : 'employee'],
  queryFn: () => listTrainingMaterials(sectionId, admin),
});

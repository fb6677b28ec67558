import { listTrainingMaterials, listTrainingSectionsAdmin } from '@/api/trainingApi';

export const trainingKeys = {
  all: ['training'],
  mySections: ['training', 'my-sections'],
  materials: (sectionId: string) => ['training', 'materials', sectionId],
  assignment: (of: 'staffing' | 'member', id: string) => ['training', `${of}-sections`, id],
};

export const allSectionsQuery = {
  queryKey: ['training', 'sections', 'admin'],
  queryFn: listTrainingSectionsAdmin,
};

export const materialsQuery = (sectionId: string, admin: boolean) => ({
  queryKey: [...trainingKeys.materials(sectionId), admin ? 'admin' : 'employee'],
  queryFn: () => listTrainingMaterials(sectionId, admin),
});

import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';
import { formOfFiles } from '@/lib/multipart';

export type TrainingSection = { id: string; title: string };

export type TrainingMaterialType = 'text' | 'file' | 'audio' | 'video' | 'ai_guide';

export type TrainingMaterial = {
  id: string;
  title: string;
  type: TrainingMaterialType;
  isPublished?: boolean | null;
  contentHtml?: string | null;
  externalVideoUrl?: string | null;
  /** Absent until a file was uploaded, and while the backend has no file storage. */
  downloadUrl?: string | null;
  storageKey?: string | null;
  acknowledged?: boolean | null;
};

type TrainingMaterialCreateBody = {
  title: string;
  type: TrainingMaterialType;
  externalVideoUrl?: string;
  isPublished: boolean;
};

const sectionIdsOf = (response: unknown): string[] => (Array.isArray(response) ? response : []);

export const listTrainingSectionsAdmin = () =>
  apiRequest<TrainingSection[]>('/training/sections', 'GET');

export const listMyTrainingSections = () =>
  apiRequest<TrainingSection[]>('/training/my-sections', 'GET');

export const createTrainingSection = (body: { title: string }) =>
  apiRequest('/training/sections', 'POST', body);

export const patchTrainingSection = (id: string, body: { title?: string }) =>
  apiRequest(path`/training/sections/${id}`, 'PATCH', body);

export const deleteTrainingSection = (id: string) =>
  apiRequest(path`/training/sections/${id}`, 'DELETE');

/** Employees get what is published, administrators everything. */
export const listTrainingMaterials = (sectionId: string, admin = false) =>
  apiRequest<TrainingMaterial[]>(
    path`/training/sections/${sectionId}/materials` + (admin ? '/admin' : ''),
    'GET',
  );

export const createTrainingMaterial = (sectionId: string, body: TrainingMaterialCreateBody) =>
  apiRequest<TrainingMaterial>(path`/training/sections/${sectionId}/materials`, 'POST', body);

export const patchTrainingMaterial = (id: string, body: { isPublished: boolean }) =>
  apiRequest(path`/training/materials/${id}`, 'PATCH', body);

export const deleteTrainingMaterial = (id: string) =>
  apiRequest(path`/training/materials/${id}`, 'DELETE');

export const uploadTrainingMaterialFile = (
  id: string,
  uri: string,
  name: string,
  type: string | null | undefined,
  kind: 'file' | 'audio' = 'file',
) =>
  apiPostForm<TrainingMaterial>(
    path`/training/materials/${id}/upload`,
    formOfFiles('file', { uri, name, type }).append('kind', kind),
  );

export const acknowledgeTrainingMaterial = (id: string) =>
  apiRequest(path`/training/materials/${id}/acknowledge`, 'POST', {});

export const generateTrainingAiGuide = (sectionId: string, body: object) =>
  apiRequest(path`/training/sections/${sectionId}/generate-ai-guide`, 'POST', body);

export const getStaffingTrainingSections = (unitId: string) =>
  apiRequest(path`/people/staffing-units/${unitId}/training-sections`, 'GET').then(sectionIdsOf);

export const setStaffingTrainingSections = (unitId: string, sectionIds: string[]) =>
  apiRequest(path`/people/staffing-units/${unitId}/training-sections`, 'PATCH', { sectionIds });

export const getMemberTrainingSections = (userId: string) =>
  apiRequest(path`/people/members/${userId}/training-sections`, 'GET').then(sectionIdsOf);

export const setMemberTrainingSections = (userId: string, sectionIds: string[]) =>
  apiRequest(path`/people/members/${userId}/training-sections`, 'PATCH', { sectionIds });

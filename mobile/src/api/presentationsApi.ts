/*
 * Talks to the backend about presentations, from the first title through brief, materials, outline
 * and design to finished slides and exported files. Nearly all calls are thin wrappers that return
 * the answer as it came; materials go as a multipart form, the rest as plain requests. The
 * presentation's id ties the steps together, and no state is kept here, so the caller has to make
 * the calls in a sensible order and read again what an action has changed. Actions without
 * parameters post an empty object rather than no body.
 */
import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import type { MultipartForm } from '@/lib/multipart';

export type PresentationStatus =
  | 'draft'
  | 'briefing'
  | 'materials'
  | 'ready_for_structure'
  | 'structure_review'
  | 'design'
  | 'generating'
  | 'ready'
  | 'failed'
  | 'archived';

export type PresentationType =
  | 'project_defense'
  | 'product_service'
  | 'commercial_offer'
  | 'management_report'
  | 'strategic'
  | 'investor_partner'
  | 'training_info'
  | 'tender'
  | 'case_study'
  | 'other';

export type PresentationUsageMode = 'STAGE' | 'MEETING' | 'ONLINE' | 'EMAIL' | 'DOCUMENT';

export type PresentationBrief = {
  taskDescription?: string | null;
  audience?: string | null;
  goal?: string | null;
  /**
   * The one value that can be sent is 'auto'; the type has no place for a number of slides.
   */
  slideCountMode?: 'auto' | null;
};

/** Only the mood is the app's; every other setting goes back as it came. */
export type PresentationBrand = { mood?: string | null; [setting: string]: unknown };

/**
 * All four keys are required but may be null. `Presentation`, the filter and `updatePresentation`
 * use it as a partial, where an absent key and a null one are different things: a null is sent in
 * the patch, an absent key isn't.
 */
export type PresentationLinks = {
  crmContactId: string | null;
  counterpartyId: string | null;
  projectId: string | null;
  taskId: string | null;
};

export type Presentation = {
  id: string;
  title: string;
  status: PresentationStatus;
  type?: PresentationType | null;
  usageMode?: PresentationUsageMode | null;
  updatedAt: string;
  brief?: PresentationBrief | null;
  materialsNotes?: string | null;
  designThemeId?: string | null;
  brand?: PresentationBrand | null;
} & Partial<PresentationLinks>;

export type PresentationFilter = {
  q?: string;
  /**
   * The empty string stands for no filter and stays out of the URL, so a picker can pass its blank
   * choice straight on.
   */
  status?: PresentationStatus | '';
  limit?: number;
  /**
   * Zero is kept, so the first page is asked for with `offset=0`.
   */
  offset?: number;
} & Partial<PresentationLinks>;

/**
 * The brief and the notes go with each save, with null for no notes; title, type and usage mode
 * may be left out.
 */
export type PresentationWizardBody = {
  title?: string;
  type?: PresentationType;
  usageMode?: PresentationUsageMode;
  brief: PresentationBrief;
  materialsNotes: string | null;
};

export type PresentationFile = {
  id: string;
  originalFilename: string;
  /**
   * A plain string rather than a closed set, so code that branches on it needs a default case.
   */
  parseStatus: string;
  parseError?: string | null;
  isImage?: boolean | null;
  previewUrl?: string | null;
};

/** Its further fields go back to the backend as they came. */
export type PresentationStructureSlide = {
  id: string;
  order: number;
  title: string;
  mainIdea: string;
  /**
   * Change a slide by spreading the old one, as in `{ ...slide, title }`; listing just the known
   * fields would lose the others on the way back.
   */
  [field: string]: unknown;
};

/** A figure that the materials disagree on. */
export type PresentationStructureConflict = {
  id: string;
  metricLabel: string;
  /**
   * Can be null or absent here, whereas `resolvePresentationConflict` has to send a string.
   */
  chosenValue?: string | null;
  options: { value: string; sourceLabel: string }[];
};

/**
 * Both `current` and its lists may be null or absent, so read the slides as
 * `structure.current?.slides ?? []`.
 */
export type PresentationStructure = {
  current?: {
    slides?: PresentationStructureSlide[] | null;
    conflicts?: PresentationStructureConflict[] | null;
  } | null;
  /**
   * Typed as unknown: test it for presence, or narrow it before reading anything inside.
   */
  previousApproved?: unknown;
};

export type PresentationDesignTheme = {
  key: string;
  labelRu: string;
  primary: string;
  secondary: string;
  accent: string;
  background: string;
  surface?: string | null;
  text: string;
  muted: string;
  radiusPx?: number | null;
};

export type PresentationDesignMood = { key: string; labelRu: string; themeKey?: string | null };

/**
 * Either list may be null or absent, so a screen needs a fallback for both.
 */
export type PresentationDesignCatalog = {
  themes?: PresentationDesignTheme[] | null;
  moods?: PresentationDesignMood[] | null;
};

export type PresentationGenerateJob = {
  status: string;
  /**
   * May be null or absent, which is not the same as 0 percent.
   */
  progressPercent?: number | null;
  progressStepLabelRu?: string | null;
  error?: string | null;
};

export type PresentationSlideBody = {
  text?: string | null;
  subtitle?: string | null;
  bullets?: string[] | null;
  kpis?: { label: string; value: string }[] | null;
  imageFileId?: string | null;
  /**
   * Other layout fields are kept as unknown; spread the old body when changing one field, or they
   * are lost from the update.
   */
  [field: string]: unknown;
};

export type PresentationSlide = {
  id: string;
  order: number;
  title: string;
  layout: string;
  body?: PresentationSlideBody | null;
  hasVersionPrev?: boolean | null;
};

/**
 * The word goes to the backend unchanged, as the `command` of `presentationSlideAi`.
 */
export type PresentationSlideCommand = 'shorten' | 'regenerate';

export type PresentationExportFormat = 'pptx' | 'pdf';

/**
 * The answer of `exportPresentation` has no `id`. The one that `downloadPresentationExport` takes
 * comes from `listPresentationExports`.
 */
export type PresentationExport = {
  id: string;
  format: PresentationExportFormat;
  versionNumber: number;
};

export type PresentationQa = {
  ok: boolean;
  /**
   * The issues may be null or absent whatever `ok` says, so don't read them without a fallback.
   */
  issues?: { severity: string; message: string }[] | null;
  autofixCount?: number | null;
  status?: string | null;
};

/**
 * The names given to `query` set the order in the URL, so a new filter has to be added to this
 * list as well as to the type. For example, `{ offset: 0, limit: 20, taskId: 't', status: '' }`
 * becomes `?taskId=t&limit=20&offset=0`, and no filters at all give the bare path.
 */
export const listPresentations = (filters: PresentationFilter = {}) =>
  apiRequest<{ items: Presentation[]; total: number }>(
    withQuery(
      '/presentations',
      query(
        filters,
        'q',
        'status',
        'crmContactId',
        'counterpartyId',
        'projectId',
        'taskId',
        'limit',
        'offset',
      ),
    ),
    'GET',
  );

/**
 * Takes just a title; links, brief and design are sent later by their own calls.
 */
export const createPresentation = (body: { title: string }) =>
  apiRequest<Presentation>('/presentations', 'POST', body);

export const getPresentation = (id: string) =>
  apiRequest<Presentation>(path`/presentations/${id}`, 'GET');

/**
 * Accepts the links alone. Title, type and brief go through `updatePresentationWizard`, theme and
 * brand through `updatePresentationDesign`.
 */
export const updatePresentation = (id: string, body: Partial<PresentationLinks>) =>
  apiRequest(path`/presentations/${id}`, 'PATCH', body);

export const updatePresentationWizard = (id: string, body: PresentationWizardBody) =>
  apiRequest(path`/presentations/${id}/wizard`, 'PATCH', body);

/**
 * The answer is typed as a presentation, so its `id` can be used to open the copy at once.
 */
export const duplicatePresentation = (id: string) =>
  apiRequest<Presentation>(path`/presentations/${id}/duplicate`, 'POST', {});

/**
 * The files sit under `items`; the answer itself is not an array.
 */
export const listPresentationFiles = (id: string) =>
  apiRequest<{ items: PresentationFile[] }>(path`/presentations/${id}/files`, 'GET');

/** The form holds up to five parts named "files". */
export const uploadPresentationFiles = (id: string, form: MultipartForm) =>
  apiPostForm(path`/presentations/${id}/files`, form);

/**
 * The default makes the call send `{}` when there are no options.
 */
export const preparePresentationStructure = (id: string, body: object = {}) =>
  apiRequest(path`/presentations/${id}/structure/prepare`, 'POST', body);

export const generatePresentationStructure = (id: string, body: object = {}) =>
  apiRequest(path`/presentations/${id}/structure/generate`, 'POST', body);

export const getPresentationStructure = (id: string) =>
  apiRequest<PresentationStructure>(path`/presentations/${id}/structure`, 'GET');

/**
 * Sends the slides as given. Their `order` isn't worked out from the position in the array, so
 * moving a slide in the array leaves its number as it was.
 */
export const patchPresentationStructure = (id: string, slides: PresentationStructureSlide[]) =>
  apiRequest(path`/presentations/${id}/structure`, 'PATCH', { slides });

/**
 * The conflict is named in the body, not in the URL, and one call settles one conflict.
 */
export const resolvePresentationConflict = (
  id: string,
  body: { conflictId: string; chosenValue: string },
) => apiRequest(path`/presentations/${id}/structure/conflicts/resolve`, 'POST', body);

export const approvePresentationStructure = (id: string) =>
  apiRequest(path`/presentations/${id}/structure/approve`, 'POST', {});

export const revertPresentationStructure = (id: string) =>
  apiRequest(path`/presentations/${id}/structure/revert`, 'POST', {});

/**
 * Belongs to no single presentation: `meta` stands where other URLs have an id.
 */
export const getPresentationDesignCatalog = () =>
  apiRequest<PresentationDesignCatalog>('/presentations/meta/design-catalog', 'GET');

/**
 * The brand is sent whole as given, so build it as `{ ...brand, mood }` to keep the settings that
 * the app doesn't know.
 */
export const updatePresentationDesign = (
  id: string,
  body: { designThemeId: string; brand: PresentationBrand },
) => apiRequest(path`/presentations/${id}/design`, 'PATCH', body);

/**
 * The answer isn't typed as a job; progress is read with `getPresentationGenerateLatestJob`.
 */
export const startPresentationGenerate = (id: string) =>
  apiRequest(path`/presentations/${id}/generate`, 'POST', {});

export const retryPresentationGenerate = (id: string) =>
  apiRequest(path`/presentations/${id}/generate/retry`, 'POST', {});

/**
 * The answer may be null instead of a job, so check it before reading `status`. The job is found
 * through the presentation, and no job id has to be kept.
 */
export const getPresentationGenerateLatestJob = (id: string) =>
  apiRequest<PresentationGenerateJob | null>(
    path`/presentations/${id}/generate/jobs/latest`,
    'GET',
  );

export const listPresentationSlides = (id: string) =>
  apiRequest<{ items: PresentationSlide[] }>(path`/presentations/${id}/slides`, 'GET');

/**
 * Layout and body are both required, even if just one changed. The type has no title, so a slide
 * isn't renamed here.
 */
export const updatePresentationSlide = (
  id: string,
  slideId: string,
  body: { layout: string; body: PresentationSlideBody },
) => apiRequest(path`/presentations/${id}/slides/${slideId}`, 'PATCH', body);

export const assignPresentationImages = (id: string) =>
  apiRequest(path`/presentations/${id}/slides/assign-images`, 'POST', {});

/**
 * The command is all that is sent: edits not yet saved through `updatePresentationSlide` are not
 * part of the request.
 */
export const presentationSlideAi = (
  id: string,
  slideId: string,
  command: PresentationSlideCommand,
) => apiRequest(path`/presentations/${id}/slides/${slideId}/ai`, 'POST', { command });

export const restorePresentationSlidePrev = (id: string, slideId: string) =>
  apiRequest(path`/presentations/${id}/slides/${slideId}/restore-prev`, 'POST', {});

/**
 * Asks for automatic fixes as part of the check, so slides loaded earlier may be out of date
 * afterwards.
 */
export const runPresentationQa = (id: string) =>
  apiRequest<PresentationQa>(path`/presentations/${id}/qa`, 'POST', {
    applyAutofix: true,
    acknowledgeCritical: true,
  });

/**
 * With `skipQa` false the quality check still runs, and `acknowledgeCritical` lets the export go
 * on whatever it finds. The URL may be null or absent, so the caller needs another way to the
 * file, such as the list of exports.
 */
export const exportPresentation = (id: string, format: PresentationExportFormat) =>
  apiRequest<{ export: Omit<PresentationExport, 'id'>; downloadUrl?: string | null }>(
    path`/presentations/${id}/export`,
    'POST',
    { format, acknowledgeCritical: true, skipQa: false },
  );

export const listPresentationExports = (id: string) =>
  apiRequest<{ items: PresentationExport[] }>(path`/presentations/${id}/exports`, 'GET');

/** Returns a URL for the system browser, not with the file. */
export const downloadPresentationExport = (id: string, exportId: string) =>
  apiRequest<{ downloadUrl: string }>(
    path`/presentations/${id}/exports/${exportId}/download`,
    'GET',
  );

import type * as api from '@/api/documentsApi';
import { userName } from '../core/accounts';
import type { Area } from '../core/area';
import { chronicle } from '../core/chronicle';
import { badRequest, notFound } from '../core/errors';
import { type ExportContent, exportFile } from '../core/exports';
import {
  bytesOf,
  type FileContent,
  files,
  formOf,
  sendFile,
  signedUrl,
  storeFile,
} from '../core/files';
import { type Ctx, can, done, router } from '../core/http';
import { newestFirst } from '../core/lists';
import { apiType, resource } from '../core/resource';
import type { Me } from '../core/sessions';
import { Collection, type Stored } from '../core/store';
import { employeeProfiles } from './people';

export type Document = {
  title: string;
  type: string;
  status: 'draft' | 'review' | 'signed' | 'executed' | 'archived';
  legalEntityId: string | null;
  counterpartyId: string | null;
  projectId: string | null;
  taskId: string | null;
  operationId: string | null;
  templateId: string | null;
  expiresAt: string | null;
  createdByUserId: string | null;
  payload: Record<string, unknown>;
};

export const documents = new Collection<Document>();

/** A document before anything is written into it. */
export const BLANK_DOCUMENT = {
  type: 'contract',
  status: 'draft',
  legalEntityId: null,
  counterpartyId: null,
  projectId: null,
  taskId: null,
  operationId: null,
  templateId: null,
  expiresAt: null,
  createdByUserId: null,
  payload: {},
} satisfies Omit<Document, 'title'>;

const HR_TYPES = [
  'hr',
  'hr_misc',
  'hr_contract',
  'employment_contract',
  'employment_order',
  'job_instruction',
  'hire_order',
  'dismiss_order',
  'job_description',
  'internal_rules',
  'rules',
  'instructions',
  'regulations',
  'hr_orders',
  'employee_scan',
];

const scopeOf = ({ type, counterpartyId }: Document) =>
  HR_TYPES.includes(type) ? 'hr' : counterpartyId ? 'counterparty' : 'general';

function lifecycleOf({ status, payload }: Document, { company }: Me) {
  if (status === 'archived') return 'completed';
  const employee = employeeProfiles.of(company).find('userId', String(payload.employeeUserId));
  return employee?.status === 'dismissed' ? 'dismissed' : 'active';
}

const documentResource = resource(
  documents,
  apiType<api.Document>(),
)({
  path: '/documents',
  module: 'documents',
  entityType: 'document',
  listShape: 'page',
  equal: ['type', 'counterpartyId', 'legalEntityId', 'projectId', 'taskId'],
  filters: {
    scope: (document, scope) => scopeOf(document) === scope,
    lifecycle: (document, lifecycle, me) => lifecycleOf(document, me) === lifecycle,
    employeeUserId: ({ payload }, userId) => payload.employeeUserId === userId,
    createdByMe: ({ createdByUserId }, mine, { user }) =>
      mine !== 'true' || createdByUserId === user.id,
  },
  required: { title: 'Укажите название документа.' },
  fixed: ['createdByUserId'],
  defaults: ({ user }) => ({
    ...BLANK_DOCUMENT,
    createdByUserId: user.id,
  }),
});

const own = router();

const documentAt = (c: Ctx, id: string) => {
  const document = documents.of(c.var.me.company).get(id);
  if (!document) throw notFound('Документ не найден.');
  return document;
};

const newestFileOf = (c: Ctx, document: { id: string }) =>
  files
    .of(c.var.me.company)
    .where('entityId', document.id)
    .filter(({ entityType }) => entityType === 'document')
    .sort(newestFirst)[0];

async function attach(c: Ctx, id: string) {
  const { me } = c.var;
  const document = documentAt(c, id);
  const { files: sent } = await formOf(c);
  if (sent.length === 0) throw badRequest('Выберите файл.');
  for (const file of sent) {
    storeFile(me, file, { entityType: 'document', entityId: document.id });
    chronicle(me, 'document', 'file_attached', document.id, { title: document.title });
  }
  return done(c);
}

own.post('/documents/:id/file', can('documents'), (c) => attach(c, c.req.param('id')));
own.post('/documents/:id/files', can('documents'), (c) => attach(c, c.req.param('id')));

own.get('/documents/:id/download-url', can('documents'), (c) => {
  const file = newestFileOf(c, documentAt(c, c.req.param('id')));
  if (!file) throw notFound('У документа нет файла.');
  return c.json({ url: signedUrl(c, c.var.me.company, file) });
});

export const exportContentOf = (document: Stored<Document>): ExportContent => ({
  title: document.title,
  blocks: [
    { text: String(document.payload.content ?? '') },
    { text: `Составил: ${userName(document.createdByUserId) ?? 'система'}` },
  ],
});

/** Without a text of its own a document is its file, which nothing here can convert. */
own.get('/documents/:id/export', can('documents'), (c) => {
  const document = documentAt(c, c.req.param('id'));
  const format = c.req.query('format') ?? 'pdf';
  const requested = { 'X-Requested-Format': format };
  const file = document.payload.content ? undefined : newestFileOf(c, document);
  if (!file)
    return sendFile(c, exportFile(format, document.title, exportContentOf(document)), requested);

  const original: FileContent = { ...file, bytes: bytesOf(file) };
  const fits = file.name.toLowerCase().endsWith(`.${format}`);
  return sendFile(c, original, {
    ...requested,
    ...(fits
      ? {}
      : {
          'X-Export-Fallback': 'original-file',
          'X-Export-Fallback-Reason': 'converter_unavailable',
        }),
  });
});

export const documentsArea: Area = { routes: [own, documentResource] };

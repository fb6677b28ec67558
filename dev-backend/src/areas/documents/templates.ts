import type * as api from '@/api/documentsApi';
import { chronicle } from '../../core/chronicle';
import { badRequest } from '../../core/errors';
import { sendExport } from '../../core/exports';
import { bodyOf, type Ctx, can, canSee, done, router, textOf } from '../../core/http';
import { byText } from '../../core/lists';
import { apiType, resource } from '../../core/resource';
import { BLANK_DOCUMENT, contentOf, documentAt, documents, documentTemplates } from './records';
import { fillPlaceholders } from './requisites';

export const templateResource = resource(
  documentTemplates,
  apiType<api.DocumentTemplate>(),
)({
  path: '/documents/templates',
  module: 'documents',
  entityType: null,
  listShape: 'list',
  equal: ['type'],
  sort: byText(({ name }) => name),
  required: { name: 'Укажите название шаблона.', type: 'Укажите тип шаблона.' },
  defaults: () => ({ contentOrFileRef: ' ' }),
});

export const templateRoutes = router();

templateRoutes.post('/documents/:id/save-as-template', can('documents'), async (c) => {
  const document = documentAt(c);
  const { name, type } = await bodyOf(c);
  documentTemplates.of(c.var.me.company).insert({
    name: textOf(name) || document.title,
    type: textOf(type) || document.type,
    contentOrFileRef: contentOf(document) || ' ',
  });
  return done(c);
});

/** The last one has lost its file, so that this response can be seen too. */
const SAMPLES = [
  {
    key: 'contract-works',
    type: 'contract',
    name: 'Договор подряда',
    text: '{{Юрлицо}} выполняет работы по смете, {{Контрагент}} принимает и оплачивает их.',
  },
  {
    key: 'supply-goods',
    type: 'supply',
    name: 'Договор поставки',
    text: '{{Контрагент}} передаёт товар по спецификации, {{Юрлицо}} принимает и оплачивает его.',
  },
  { key: 'act-works', type: 'act', name: 'Акт выполненных работ', text: null },
];

async function filledSample(c: Ctx) {
  const request = await bodyOf<api.TemplateSampleRequest>(c);
  const { templateKey, type } = request;
  const sample = SAMPLES.find((one) => (templateKey ? one.key === templateKey : one.type === type));
  const text = sample?.text ? fillPlaceholders(sample.text, request, c.var.me) : null;
  const critical = [...(text ?? '').matchAll(/\{\{(.+?)\}\}/g)].map(
    ([, name]) => `Не заполнено поле «${name}».`,
  );
  const refusal: api.TemplateSampleResult | null = !text
    ? { status: 'no_sample_match', reason: sample ? 'missing_sample_file' : 'no_match' }
    : critical.length > 0
      ? { status: 'blocked_validation', validation: { critical } }
      : null;
  return { request, title: textOf(request.title), text: text ?? '', refusal };
}

const PATH = '/documents/template-samples';

templateRoutes.get(PATH, can('documents'), (c) =>
  c.json<api.TemplateSample[]>(SAMPLES.map(({ key, name }) => ({ key, name }))),
);

templateRoutes.post(`${PATH}/preview`, canSee('documents'), async (c) => {
  const { text, refusal } = await filledSample(c);
  return c.json(refusal ?? { status: 'matched_sample', text });
});

templateRoutes.post(`${PATH}/finalize`, can('documents'), async (c) => {
  const { me } = c.var;
  const { request, title, text, refusal } = await filledSample(c);
  if (refusal) return c.json<api.TemplateSampleResult>(refusal);
  const { id } = documents.of(me.company).insert({
    ...BLANK_DOCUMENT,
    title,
    type: request.type ?? 'contract',
    legalEntityId: request.legalEntityId ?? null,
    counterpartyId: request.counterpartyId ?? null,
    createdByUserId: me.user.id,
    payload: { content: text },
  });
  chronicle(me, 'document', 'created', id, { title });
  return c.json<api.TemplateSampleResult>({ status: 'matched_sample', documentId: id });
});

templateRoutes.post(`${PATH}/final-export`, canSee('documents'), async (c) => {
  const { title, text, refusal } = await filledSample(c);
  if (refusal) throw badRequest(refusal.validation?.critical?.join(' ') ?? 'Образец не найден.');
  return sendExport(c, 'pdf', title, { title, blocks: [{ text }] });
});

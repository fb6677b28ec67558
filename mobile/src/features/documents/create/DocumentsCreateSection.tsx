import { Button } from '@/components/controls/Button';
import { FormChips, FormSelect, FormText } from '@/components/fields/FormFields';
import { Labelled } from '@/components/fields/Labelled';
import { labelOptions } from '@/components/fields/namedOptions';
import { Card } from '@/components/layout/Card';
import { Page, type PageFrame } from '@/components/page/Page';
import { createOnce } from '@/data/createOnce';
import { useFormChanged, useFormReady, useFormValue } from '@/data/useRecordForm';
import { useIsChanging } from '@/data/writes';
import { typeOptions } from '../documentOptions';
import { CONTRACT_DOC_TYPES } from '../documentTypeGroups';
import { ShortListSelect } from '../ShortListSelect';
import type { DocumentsPageState } from '../useDocumentsPageState';
import { ContractBodyCard } from './ContractBodyCard';
import { CreationParties } from './CreationParties';
import { TemplateSampleCard } from './TemplateSampleCard';

const MODES = labelOptions({ template: 'Шаблон / каталог', ai: 'AI / промпт' });

const HR_HINT =
  'Приказы, трудовые договоры, регламенты и должностные инструкции — выберите тип и оформите карточку.';

export function DocumentsCreateSection({ m, frame }: { m: DocumentsPageState; frame: PageFrame }) {
  const { createForm: form, hrDocCreateHint: isHr, createDocM } = m;
  const isReady = useFormReady(form);
  // A document made now would get the template's old text.
  const isTemplateSaving = useIsChanging([
    'documentTemplate',
    useFormValue(form, m.createTemplateField),
  ]);
  // Another type hides the text of the last contract, but not while it is unsaved.
  const hasBodyEdits = useFormChanged(m.bodyForm);
  const showsBody = CONTRACT_DOC_TYPES.has(m.createType) || hasBodyEdits;
  return (
    <Page {...frame}>
      <Card
        title={isHr ? 'Создание кадрового документа' : 'Создание документа'}
        hint={isHr ? HR_HINT : undefined}
      >
        <FormSelect
          form={form}
          name={m.createTypeField}
          caption="Тип документа"
          options={typeOptions(isHr)}
          onSelect={m.setCreateType}
        />
        <Labelled label="Режим создания (как на вебе)">
          <FormChips form={form} name="mode" options={MODES} />
        </Labelled>
        <FormText form={form} name="title" label="Название" placeholder="Название" />
        <FormText
          form={form}
          name="prompt"
          multiline
          label="Стороны и запрос (доп. вводные)"
          placeholder={
            isHr ? 'Условия по сотруднику, должность, сроки…' : 'Предмет, суммы, сроки, неустойка…'
          }
        />
        <ShortListSelect
          form={form}
          name={m.createTemplateField}
          caption="Шаблон (из каталога)"
          list={m.templates}
          limit={12}
          noneLabel="Без шаблона"
        />
      </Card>
      <TemplateSampleCard m={m} />
      <CreationParties m={m} />
      {m.createdDocForRequisitesId !== '' && showsBody && <ContractBodyCard m={m} />}
      <Button
        main
        title="Создать"
        disabled={
          m.documentsReadOnly || !isReady || isTemplateSaving || m.finalizeSampleM.isPending
        }
        busy={createDocM.isPending}
        onPress={() => createOnce(form, createDocM.mutate)}
      />
    </Page>
  );
}

import ListStart from 'lucide-react-native/icons/list-start';
import { Button } from '@/components/controls/Button';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { AppText } from '@/components/display/AppText';
import { FoldingCard } from '@/components/layout/FoldingCard';
import { useFormLocked, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { useIsChanging } from '@/data/writes';
import { ShortListSelect } from '../ShortListSelect';
import type { DocumentsContext } from '../state/useDocumentsContext';
import type { DocumentsRegistry } from '../state/useDocumentsRegistry';

/** Folded, because it is seldom used and stands between the filters and their rows. */
export function CopyToCounterparty({ m }: { m: DocumentsContext & DocumentsRegistry }) {
  const { copyForm: form, copyCandidates, applyCopyToCounterpartyM: applyM } = m;
  const isChosen = useFormSelector(form, (fields) =>
    Boolean(fields.documentId && fields.counterpartyId),
  );
  // A closed editor may still be saving its text, which would undo the requisites.
  const isSaving = useIsChanging(['document', useFormValue(form, 'documentId')]);
  const candidates = copyCandidates.items.map(({ id, title }) => ({ id, name: title }));
  return (
    <FoldingCard title="Копия документа на контрагента">
      <AppText kind="caption" tone="textMuted">
        Документы-кандидаты (активные, для повторного применения реквизитов).{'\n'}
        Выберите документ и целевого контрагента, затем «Применить».
      </AppText>
      <RowActions>
        <RowAction
          icon={ListStart}
          title="Подставить первый из списка кандидатов"
          disabled={useFormLocked(form)}
          onPress={() => form.set({ documentId: candidates[0]?.id ?? '' })}
        />
      </RowActions>
      <ShortListSelect
        form={form}
        name="documentId"
        caption="Документ"
        list={{ items: candidates, query: copyCandidates.query }}
        limit={8}
      />
      <ShortListSelect
        form={form}
        name="counterpartyId"
        caption="Контрагент-получатель"
        list={m.counterparties}
        limit={10}
      />
      <Button
        wide
        title="Применить к контрагенту"
        disabled={m.documentsReadOnly || !isChosen || isSaving}
        busy={applyM.isPending}
        onPress={applyM.mutate}
      />
    </FoldingCard>
  );
}

import EyeOff from 'lucide-react-native/icons/eye-off';
import Pencil from 'lucide-react-native/icons/pencil';
import { Button } from '@/components/controls/Button';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { ListState } from '@/components/lists/ListState';
import type { CreatedBody } from '../state/useCreatedBody';
import type { DocumentsContext } from '../state/useDocumentsContext';

export function ContractBodyCard({ m }: { m: DocumentsContext & CreatedBody }) {
  const {
    createdDocForRequisitesId: id,
    createdDocQ,
    bodyForm: form,
    saveCreateFlowContractBodyM: saveM,
  } = m;
  return (
    <Card title="Тело договора (после создания)" hint={`id: ${id}`}>
      <ListState query={createdDocQ} isEmpty={false} emptyText="">
        <FormText
          form={form}
          name="content"
          multiline
          numberOfLines={10}
          placeholder="Текст договора (поле content)"
          editable={!m.isBodyLocked}
        />
      </ListState>
      <Button
        wide
        variant="outline"
        title="Сохранить текст"
        disabled={m.documentsReadOnly || !form.isLoaded || m.isBodyLocked}
        busy={saveM.isPending}
        onPress={saveM.mutate}
      />
      <RowActions>
        <RowAction
          icon={Pencil}
          title="Открыть в редакторе"
          disabled={saveM.isPending}
          onPress={() => m.openEditDoc({ ...createdDocQ.data, id })}
        />
        <RowAction icon={EyeOff} title="Скрыть блок" onPress={m.hideBody} />
      </RowActions>
    </Card>
  );
}

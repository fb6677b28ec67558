import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import Copy from 'lucide-react-native/icons/copy';
import FileDown from 'lucide-react-native/icons/file-down';
import FileText from 'lucide-react-native/icons/file-text';
import Link from 'lucide-react-native/icons/link';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash';
import { StyleSheet, View } from 'react-native';
import type { Document, DocumentExportFormat } from '@/api/documentsApi';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { docTypeLabel, getDocumentStatusLabel } from '@/format/documentTypeLabels';
import { space } from '@/theme/scale';
import { askToDelete } from '@/toast/systemAlert';
import { RegistryLine } from '../RegistryLine';

export type DocumentRowActions = {
  isReadOnly: boolean;
  canDelete: boolean;
  isCopying: (document: Document) => boolean;
  isDeleting: (documentId: string) => boolean;
  onOpen: (document: Document) => void;
  onExport: (document: Document, format: DocumentExportFormat) => void;
  onCopy: (document: Document) => void;
  onDelete: (documentId: string) => void;
  onCopyLink: (document: Document) => void;
};

type RowProps = DocumentRowActions & { item: Document };

type DocumentRowProps = RowProps & {
  actionsOpenById: Record<string, boolean>;
  onToggleActions: (documentId: string) => void;
};

export function DocumentRow({ actionsOpenById, onToggleActions, ...row }: DocumentRowProps) {
  const { item, onOpen, onExport, onCopyLink } = row;
  const isOpen = actionsOpenById[item.id];
  return (
    <>
      <DocumentLine {...row} />
      <View style={styles.actions}>
        <RowActions>
          <RowAction
            icon={isOpen ? ChevronUp : ChevronDown}
            title={isOpen ? 'Скрыть действия' : 'Действия'}
            onPress={() => onToggleActions(item.id)}
          />
        </RowActions>
        {isOpen && (
          <RowActions>
            <RowAction icon={Pencil} title="Редактировать" onPress={() => onOpen(item)} />
            <RowAction icon={FileDown} title="Документ PDF" onPress={() => onExport(item, 'pdf')} />
            <RowAction
              icon={FileText}
              title="Документ Word"
              onPress={() => onExport(item, 'docx')}
            />
            <RowAction icon={Link} title="Ссылка" onPress={() => onCopyLink(item)} />
            <CopyAction {...row} />
            <DeleteAction {...row} />
          </RowActions>
        )}
      </View>
    </>
  );
}

export function SearchResultRow(row: RowProps) {
  const { item, onOpen, onCopyLink } = row;
  return (
    <View>
      <DocumentLine {...row} />
      <View style={styles.actions}>
        <RowActions>
          <RowAction icon={Pencil} title="Открыть" onPress={() => onOpen(item)} />
          <DeleteAction {...row} />
          <RowAction icon={Link} title="Поделиться (ссылка)" onPress={() => onCopyLink(item)} />
          <CopyAction {...row} />
        </RowActions>
      </View>
    </View>
  );
}

const statusTone = ({ status }: Document) =>
  status === 'review'
    ? 'warningText'
    : status === 'signed' || status === 'executed'
      ? 'successText'
      : 'textSecondary';

function DocumentLine({ item, onOpen }: RowProps) {
  return (
    <RegistryLine
      icon={FileText}
      title={item.title || '—'}
      onPress={() => onOpen(item)}
      details={docTypeLabel(item.type)}
      status={{ text: getDocumentStatusLabel(item.status), tone: statusTone(item) }}
    />
  );
}

function CopyAction({ item, isReadOnly, isCopying, onCopy }: RowProps) {
  return (
    <RowAction
      icon={Copy}
      title="Копия документа"
      disabled={isReadOnly || isCopying(item)}
      onPress={() => onCopy(item)}
    />
  );
}

function DeleteAction({ item, isReadOnly, canDelete, isDeleting, onDelete }: RowProps) {
  if (!canDelete) return null;
  return (
    <RowAction
      danger
      icon={Trash}
      title="Удалить"
      disabled={isReadOnly || isDeleting(item.id)}
      onPress={() => askToDelete('Удалить документ?', item.title ?? '', () => onDelete(item.id))}
    />
  );
}

const styles = StyleSheet.create({
  // In line with the title, past the icon.
  actions: { paddingLeft: 50, gap: space.xs },
});

import Download from 'lucide-react-native/icons/download';
import Eye from 'lucide-react-native/icons/eye';
import Trash from 'lucide-react-native/icons/trash';
import { StyleSheet, View } from 'react-native';
import { type CompanyFile, formatStorageGb } from '@/api/companyStorageApi';
import { CheckBox } from '@/components/controls/CheckBox';
import { CheckMark } from '@/components/controls/CheckMark';
import { IconButton } from '@/components/controls/IconButton';
import { AppText } from '@/components/display/AppText';
import { twoDigits } from '@/format/localDate';
import { control, space } from '@/theme/scale';
import { type DiskSelection, isFileSelected } from './useDiskSelection';

type DiskFileRowProps = {
  item: CompanyFile;
  canWrite: boolean;
  userId: string | undefined;
  selection: DiskSelection;
  isDownloading: (id: string) => boolean;
  isDeleting: (id: string) => boolean;
  onToggle: (id: string) => void;
  onView: (file: CompanyFile) => void;
  onDownload: (id: string) => void;
  onDelete: (file: CompanyFile) => void;
};

export function formatDateCompact(value: string) {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return value;
  return `${twoDigits(date.getDate())}.${twoDigits(date.getMonth() + 1)}`;
}

export function DiskFileRow({
  item: file,
  canWrite,
  userId,
  selection,
  ...actions
}: DiskFileRowProps) {
  const { id, originalFilename, sizeBytes, createdAt, authorDisplayName } = file;
  const name = originalFilename || 'файл';
  // An author may delete their own file even without the right to write.
  const canDeleteFile = canWrite || (userId !== undefined && file.authorUserId === userId);
  return (
    <View style={styles.row}>
      {canWrite && (
        <RowCheckbox
          label={`Выбрать «${name}»`}
          checked={isFileSelected(selection, id)}
          onPress={() => actions.onToggle(id)}
        />
      )}
      <View style={styles.texts}>
        <AppText kind="strong" numberOfLines={1} ellipsizeMode="middle">
          {originalFilename || '—'}
        </AppText>
        <AppText kind="caption" tone="textMuted" numberOfLines={1}>
          {formatStorageGb(sizeBytes)} · {formatDateCompact(createdAt)} · {authorDisplayName || '—'}
        </AppText>
      </View>
      {file.entityType ? (
        <IconButton
          icon={Eye}
          size={18}
          label={`Посмотреть связь для «${name}»`}
          onPress={() => actions.onView(file)}
        />
      ) : null}
      <IconButton
        icon={Download}
        size={18}
        label={`Скачать «${name}»`}
        disabled={actions.isDownloading(id)}
        onPress={() => actions.onDownload(id)}
      />
      {canDeleteFile && (
        <IconButton
          icon={Trash}
          size={18}
          tone="dangerText"
          label={`Удалить «${name}»`}
          disabled={actions.isDeleting(id)}
          onPress={() => actions.onDelete(file)}
        />
      )}
    </View>
  );
}

type RowCheckboxProps = { label: string; checked: boolean; onPress: () => void };

export function RowCheckbox(props: RowCheckboxProps) {
  return (
    <CheckBox {...props} style={styles.checkbox}>
      <CheckMark checked={props.checked} />
    </CheckBox>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1 },
  checkbox: {
    width: control.small,
    height: control.small,
    marginLeft: -space.m,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

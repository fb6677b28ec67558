import { useMutation, useQuery } from '@tanstack/react-query';
import FolderOpen from 'lucide-react-native/icons/folder-open';
import { Pressable, StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { ListState } from '@/components/lists/ListState';
import { askToDelete } from '@/components/modals/systemAlert';
import { formatDateRuShort } from '@/format/formatDateRuShort';
import { asItems } from '@/lib/asItems';
import { refresh } from '@/lib/queryClient';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { type PickedAsset, pickDocuments } from '@/platform/filePickers';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { extractErrorMessage, notifyError } from '@/toast';
import { notifySuccess } from '@/toast/notify';
import {
  deleteEntityFile,
  type EntityFile,
  entityFileDownloadUrl,
  entityFilesKey,
  type FileOwner,
  fmtSize,
  listEntityFiles,
  uploadEntityFile,
} from './entityFiles';
import { useFilePreview } from './FilePreviewProvider';

const POLL_MS = 8000;

const AI_STATUS_LABELS = new Map<string, string>([
  ['ready', 'ИИ прочитал'],
  ['failed', 'Не читается'],
]);

type EntityFilesPanelProps = {
  entityType: string;
  /** Without one there is nothing to show. */
  entityId: string | null | undefined;
  canWrite?: boolean;
  title?: string;
};

/** What is attached to one business record, and how far the AI has read it. */
export function EntityFilesPanel({ entityType, entityId, ...panel }: EntityFilesPanelProps) {
  return entityId ? <FilesOfEntity owner={{ entityType, entityId }} {...panel} /> : null;
}

type FilesOfEntityProps = { owner: FileOwner; canWrite?: boolean; title?: string };

function FilesOfEntity({ owner, canWrite = true, title = 'Файлы' }: FilesOfEntityProps) {
  const inFront = useScreenFocused();
  const files = useQuery({
    queryKey: entityFilesKey(owner),
    queryFn: async () => asItems(await listEntityFiles(owner)),
    refetchInterval: ({ state }) =>
      inFront && state.data?.some((file) => file.aiStatus === 'pending') ? POLL_MS : false,
  });
  const { upload, remove } = useFileChanges(owner);
  const attach = async () => {
    try {
      const picked = await pickDocuments({ multiple: true });
      if (picked.length > 0) upload.mutate(picked);
    } catch (error) {
      notifyFailure(error);
    }
  };

  return (
    <Card
      title={title}
      action={
        canWrite && (
          <Button
            small
            variant="outline"
            title={upload.isPending ? 'Загрузка…' : '+ Прикрепить'}
            busy={upload.isPending}
            onPress={attach}
          />
        )
      }
    >
      <AppText kind="caption" tone="textMuted">
        Документы, сканы, фото и аудио. ИИ читает содержимое.
      </AppText>
      <ListState
        query={files}
        isEmpty={files.data?.length === 0}
        emptyText="Файлов пока нет."
        emptyIcon={FolderOpen}
      >
        <View>
          {files.data?.map((file) => (
            <FileRow key={file.id} file={file} onDelete={canWrite ? remove.mutate : undefined} />
          ))}
        </View>
      </ListState>
    </Card>
  );
}

const notifyFailure = (error: unknown) =>
  notifyError(extractErrorMessage(error, 'Не удалось выполнить действие'));

function useFileChanges(owner: FileOwner) {
  const refreshFiles = () => refresh(entityFilesKey(owner));
  const upload = useMutation({
    mutationFn: async (picked: PickedAsset[]) => {
      for (const file of picked) await uploadEntityFile(owner, file);
    },
    onSuccess: (_, picked) =>
      notifySuccess(picked.length > 1 ? `Загружено файлов: ${picked.length}` : 'Файл загружен'),
    onError: notifyFailure,
    // Also after a failure: the files before it have arrived.
    onSettled: refreshFiles,
  });
  const remove = useMutation({
    mutationFn: deleteEntityFile,
    onSuccess: refreshFiles,
    onError: notifyFailure,
  });
  return { upload, remove };
}

function FileRow({ file, onDelete }: { file: EntityFile; onDelete?: (id: string) => void }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const { openFromRemoteUrl } = useFilePreview();
  const open = async () => {
    try {
      const { url } = await entityFileDownloadUrl(file.id);
      await openFromRemoteUrl(url, { title: file.name, fileNameHint: file.name });
    } catch (error) {
      notifyFailure(error);
    }
  };
  const remove = () => askToDelete('Удалить файл?', file.name, () => onDelete?.(file.id));

  const details = [fmtSize(file.sizeBytes), formatDateRuShort(file.createdAt), file.authorName];
  return (
    <View style={styles.row}>
      <Pressable
        accessibilityRole="button"
        onPress={open}
        style={({ pressed }) => [styles.file, pressed && styles.pressed]}
      >
        <AppText kind="strong" numberOfLines={2}>
          {file.name}
        </AppText>
        <AppText kind="caption" tone="textMuted">
          {details.filter(Boolean).join(' · ')}
        </AppText>
      </Pressable>
      <View style={styles.foot}>
        <AppText tone="brand600" style={styles.aiStatus}>
          {AI_STATUS_LABELS.get(file.aiStatus) ?? 'ИИ читает…'}
        </AppText>
        {onDelete && <Button variant="quietDanger" title="Удалить" onPress={remove} />}
      </View>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  row: {
    paddingTop: space.m,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
  file: { minHeight: control.small, justifyContent: 'center', gap: 2 },
  pressed: { opacity: 0.6 },
  foot: {
    minHeight: control.small,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    // The button's words end where the card's do.
    marginRight: -space.s,
  },
  aiStatus: { fontSize: 12, lineHeight: 16, fontWeight: '700' },
}));

import FileCode from 'lucide-react-native/icons/file-code';
import Upload from 'lucide-react-native/icons/upload';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { FormText } from '@/components/fields/FormFields';
import type { OnecUploading } from './useOnecScreenState';

function fileText(file: OnecUploading['selectedFile']) {
  if (!file) return 'Файл не выбран';
  return typeof file.size === 'number'
    ? `${file.name} (${Math.round(file.size / 1024)} KB)`
    : file.name;
}

export function OnecUpload({ s }: { s: OnecUploading & { canWrite: boolean } }) {
  const { canWrite, form, selectedFile, uploadM } = s;
  const uploadTitle = selectedFile ? 'Загрузить файл и проверить' : 'Загрузить и проверить';
  return (
    <>
      <ActionRow>
        {canWrite && (
          <Button
            small
            variant="outline"
            icon={FileCode}
            title="Выбрать XML-файл"
            onPress={s.pickXmlFile}
          />
        )}
        <AppText kind="second" tone={selectedFile ? 'text' : 'textMuted'}>
          {fileText(selectedFile)}
        </AppText>
      </ActionRow>
      <FormText
        monospace
        numberOfLines={10}
        multiline
        form={form}
        name="xml"
        placeholder="Файл обмена CommerceML…"
        autoCapitalize="none"
        autoCorrect={false}
        editable={canWrite}
      />
      {selectedFile?.isShownInPart && (
        <AppText kind="caption" tone="textMuted">
          Показано начало файла. Загружен он будет целиком.
        </AppText>
      )}
      {canWrite && (
        <Button
          wide
          icon={Upload}
          title={uploadM.isPending ? 'Загрузка…' : uploadTitle}
          busy={uploadM.isPending}
          onPress={s.submitUpload}
        />
      )}
      <ErrorText text={s.uploadError} />
    </>
  );
}

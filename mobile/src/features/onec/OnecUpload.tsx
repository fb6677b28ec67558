import FileCode from 'lucide-react-native/icons/file-code';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import Upload from 'lucide-react-native/icons/upload';
import type { IntegrationSyncRun } from '@/api/integrations';
import type { OnecSyncMode } from '@/api/onecApi';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { Notice } from '@/components/display/Notice';
import { FormText } from '@/components/fields/FormFields';
import { labelOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { CardPart } from '@/components/layout/CardPart';
import { integrationSyncRunStatusLabel } from '@/format/integrationSyncRunStatusLabel';
import { SYNC_MODE_LABELS } from './onecStatusLabels';
import type { OnecScreenState } from './useOnecScreenState';

const MODE_OPTIONS = labelOptions(SYNC_MODE_LABELS);

function fileText(file: OnecScreenState['selectedFile']) {
  if (!file) return 'Файл не выбран';
  return typeof file.size === 'number'
    ? `${file.name} (${Math.round(file.size / 1024)} KB)`
    : file.name;
}

const runText = ({ status, errorMessage }: IntegrationSyncRun) =>
  `Последняя синхронизация: ${integrationSyncRunStatusLabel(status)}${errorMessage ? ` / ${errorMessage}` : ''}`;

export function OnecUpload({ s }: { s: OnecScreenState }) {
  const { canWrite, selectedFile, lastOnecRun, uploadM } = s;
  const uploadTitle = selectedFile ? 'Загрузить файл и проверить' : 'Загрузить и проверить';
  return (
    <>
      <ErrorText text={s.uploadError} />
      {lastOnecRun && <Notice text={runText(lastOnecRun)} />}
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
        form={s.form}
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
      <CardPart>
        <SelectField
          caption="Режим синхронизации"
          value={s.syncMode}
          options={MODE_OPTIONS}
          onSelect={(mode) => s.setSyncMode(mode as OnecSyncMode)}
        />
        {canWrite && (
          <Button
            wide
            variant="outline"
            icon={RefreshCw}
            title={SYNC_MODE_LABELS[s.syncMode]}
            busy={s.syncM.isPending}
            disabled={!s.canSync}
            onPress={s.submitSync}
          />
        )}
      </CardPart>
    </>
  );
}

import BookOpen from 'lucide-react-native/icons/book-open';
import Copy from 'lucide-react-native/icons/copy';
import FileCheck from 'lucide-react-native/icons/file-check';
import FileDown from 'lucide-react-native/icons/file-down';
import FileText from 'lucide-react-native/icons/file-text';
import Files from 'lucide-react-native/icons/files';
import Landmark from 'lucide-react-native/icons/landmark';
import Paperclip from 'lucide-react-native/icons/paperclip';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { Card } from '@/components/layout/Card';
import { askToRepeat } from '@/data/createOnce';
import { exportPdf, exportWord } from '../exportDocument';
import { ShareHint } from '../ShareHint';
import type { EditorProps } from './editorProps';

const MAY_BE_ATTACHED =
  'На прошлую попытку сервер не ответил, но файл мог прикрепиться. Проверьте на диске компании, чтобы не прикрепить его дважды.';

export function DocumentToolsCard({ m, documentId: id }: EditorProps) {
  const { documentsReadOnly: disabled, fetchDocumentRequisitesM: requisitesM } = m;
  const title = () => m.editForm.getValues().title;
  // What a running save or a new text changes would be missing.
  const isSaving = m.saveDocM.isPending || m.isRewriting;
  /** After an attempt without a response the file may be there already. */
  const attachOnce = (action: Pick<typeof m.attachToDoc, 'isUnanswered' | 'mutate'>) =>
    askToRepeat(
      { isUnanswered: () => action.isUnanswered(id) },
      'Прикрепить',
      MAY_BE_ATTACHED,
      () => action.mutate(id),
    );
  const fileActions = [
    { icon: Paperclip, title: 'Вложение', action: m.attachToDoc },
    { icon: Files, title: 'Несколько файлов', action: m.attachMultipleToDoc },
  ];
  return (
    <Card label="Файлы и действия">
      <ActionRow>
        <Button
          variant="quiet"
          icon={FileDown}
          title="Экспорт PDF"
          disabled={isSaving}
          onPress={() => m.withSavedEdits(() => exportPdf(id, title()), { opensFile: true })}
        />
        <Button
          variant="quiet"
          icon={FileText}
          title="Документ Word"
          disabled={isSaving}
          onPress={() => m.withSavedEdits(() => exportWord(id, title()), { opensFile: true })}
        />
        {fileActions.map(({ action, ...button }) => (
          <Button
            {...button}
            key={button.title}
            variant="quiet"
            disabled={disabled}
            busy={action.isRunning(id)}
            onPress={() => attachOnce(action)}
          />
        ))}
        <Button
          variant="quiet"
          icon={FileCheck}
          title="Сформировать PDF и прикрепить"
          disabled={disabled || isSaving}
          busy={m.materializeDocFileM.isRunning(id)}
          onPress={() => m.withSavedEdits(() => attachOnce(m.materializeDocFileM))}
        />
      </ActionRow>
      {/* The page's own hint is behind the editor. One of another document would read as this one's. */}
      {m.shareHint?.documentId === id && <ShareHint text={m.shareHint.text} />}
      <ActionRow divided>
        <Button
          variant="quiet"
          icon={BookOpen}
          title="Режим ознакомления"
          onPress={() => m.setFamiliarizeDocId(id)}
        />
        <Button
          variant="quiet"
          icon={Copy}
          title="Копировать документ"
          // The copy gets the title that is shown here.
          disabled={disabled || isSaving || !m.editForm.isLoaded}
          busy={m.isCopying({ id })}
          onPress={() => m.withSavedEdits(() => m.copyDoc({ id, title: title() }))}
        />
        <Button
          variant="quiet"
          icon={Landmark}
          title="Реквизиты документа (через API)"
          disabled={disabled}
          busy={requisitesM.isPending}
          onPress={requisitesM.mutate}
        />
      </ActionRow>
    </Card>
  );
}

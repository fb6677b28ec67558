import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Notice } from '@/components/display/Notice';
import { CardPart } from '@/components/layout/CardPart';
import { SideBySide } from '@/components/layout/SideBySide';
import type { ImportSessionState } from './useImportSession';
import type { ImportSteps } from './useImportSteps';

/** The backend's response to the last commit or rollback, and the reports. */
export function SessionResult({ s }: { s: ImportSessionState & ImportSteps }) {
  const { lastCommit, isFinished, exportCsvM, exportPdfM } = s;
  if (!lastCommit && !isFinished) return null;
  const reports = [
    ['CSV', exportCsvM],
    ['PDF', exportPdfM],
  ] as const;
  return (
    <CardPart>
      {lastCommit && (
        <Notice tone={isFinished ? 'success' : undefined} title={`${lastCommit.label}:`}>
          <ScrollView horizontal>
            <AppText selectable kind="second" style={styles.json}>
              {JSON.stringify(lastCommit.payload)}
            </AppText>
          </ScrollView>
        </Notice>
      )}
      {isFinished && (
        <SideBySide>
          {reports.map(([format, { isPending, mutate }]) => (
            <Button
              key={format}
              wide
              variant="outline"
              title={isPending ? `Выгрузка ${format}…` : `Экспорт отчета ${format}`}
              busy={isPending}
              onPress={() => mutate()}
            />
          ))}
        </SideBySide>
      )}
    </CardPart>
  );
}

const styles = StyleSheet.create({
  json: { fontFamily: 'monospace' },
});

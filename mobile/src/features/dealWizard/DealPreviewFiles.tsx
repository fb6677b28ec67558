import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { Card } from '@/components/layout/Card';
import { space } from '@/theme/scale';
import { DealSection } from './DealSection';
import type { DealFormState } from './useDealForm';
import type { DealPreview } from './useDealPreview';
import { useItemIds } from './useDealProgress';

/** The documents to read before they are saved. */
export function DealPreviewFiles({ s }: { s: DealFormState & DealPreview }) {
  const shown = useItemIds(s)
    .map((itemId, index) => ({ itemId, number: index + 1 }))
    .filter(({ itemId }) => s.preview?.files.has(itemId));
  if (shown.length === 0) return null;
  return (
    <DealSection title="Превью PDF" question="Всё ли верно? Прочитайте, прежде чем сохранять.">
      <Card>
        {shown.map(({ itemId, number }) => {
          const isBusy = s.wordM.isRunning(itemId);
          return (
            <View key={itemId} style={styles.files}>
              <Button
                wide
                variant="outline"
                title={`Просмотр PDF (позиция ${number})`}
                onPress={() => s.openPdf(itemId, number)}
              />
              <Button
                wide
                variant="outline"
                title={isBusy ? 'Загрузка…' : 'Просмотр документа Word (превью)'}
                busy={isBusy}
                onPress={() => s.wordM.mutate(itemId)}
              />
            </View>
          );
        })}
      </Card>
    </DealSection>
  );
}

const styles = StyleSheet.create({ files: { gap: space.s } });

import ListOrdered from 'lucide-react-native/icons/list-ordered';
import { StyleSheet } from 'react-native';
import type { PresentationStructureConflict } from '@/api/presentationsApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { ListState } from '@/components/lists/ListState';
import { useFormSelector } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { textsWithoutSlide, toStructureFields } from '../wizard/structureFields';
import type { StepProps } from '../wizard/usePresentationWizard';
import { StepButtons } from './StepButtons';
import { StructureSlides } from './StructureSlides';

export function StructureStep({ wizard }: StepProps) {
  const { structureQ, storedSlides, saveM, approveM, revertM, resolveM } = wizard.structure;
  const all = structureQ.data?.current?.conflicts ?? [];
  const conflicts = all.filter(({ chosenValue }) => !chosenValue);
  const isBusy = wizard.structure.isRewriting || resolveM.isPending;
  return (
    <>
      {conflicts.map((conflict) => (
        <Conflict key={conflict.id} wizard={wizard} conflict={conflict} />
      ))}
      {structureQ.data && <LeftOverTexts wizard={wizard} />}
      <Card title="Слайды структуры">
        <ListState
          query={structureQ}
          isEmpty={storedSlides.length === 0}
          emptyText="Структуры пока нет. Создайте её на шаге «Материалы»."
          emptyIcon={ListOrdered}
        >
          <StructureSlides wizard={wizard} />
          {wizard.canWrite && (
            <>
              <Button
                wide
                variant="outline"
                title="Сохранить структуру"
                busy={saveM.isPending}
                disabled={isBusy}
                onPress={() => saveM.mutate()}
              />
              <Button
                wide
                title="Утвердить"
                busy={approveM.isPending}
                disabled={isBusy}
                onPress={() => approveM.mutate()}
              />
              {structureQ.data?.previousApproved ? (
                <Button
                  wide
                  variant="quiet"
                  title="Откатить к утверждённой"
                  busy={revertM.isPending}
                  disabled={isBusy}
                  onPress={() => revertM.mutate()}
                />
              ) : null}
            </>
          )}
        </ListState>
      </Card>
      <StepButtons wizard={wizard} next="К дизайну" />
    </>
  );
}

/** A colleague has created other slides. What was typed into the old ones can still be copied. */
function LeftOverTexts({ wizard }: StepProps) {
  const { form, structureQ } = wizard.structure;
  const stored = toStructureFields(structureQ.data);
  const texts = useFormSelector(form, (fields) => textsWithoutSlide(fields, stored));
  return texts ? (
    <Card
      title="Ваш несохранённый текст"
      hint="Слайды, для которых он набран, кто-то заменил. Скопируйте нужное: после сохранения он пропадёт."
    >
      <AppText selectable>{texts}</AppText>
    </Card>
  ) : null;
}

type ConflictProps = StepProps & { conflict: PresentationStructureConflict };

function Conflict({ wizard, conflict }: ConflictProps) {
  const { resolveM, isRewriting } = wizard.structure;
  const isBusy =
    isRewriting || resolveM.running.some(({ conflictId }) => conflictId === conflict.id);
  return (
    <Card title={conflict.metricLabel} hint="В источниках разные значения" style={styles.conflict}>
      {(conflict.options ?? []).map(({ value, sourceLabel }) => {
        const title = `${value} (${sourceLabel})`;
        return wizard.canWrite ? (
          <Button
            key={title}
            wide
            small
            variant="outline"
            title={title}
            disabled={isBusy}
            onPress={() => resolveM.mutate({ conflictId: conflict.id, chosenValue: value })}
          />
        ) : (
          <AppText key={title} tone="brand600">
            {title}
          </AppText>
        );
      })}
    </Card>
  );
}

const styles = StyleSheet.create({ conflict: { gap: space.s, borderColor: '#f59e0b' } });

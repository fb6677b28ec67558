import { Button } from '@/components/controls/Button';
import { SideBySide } from '@/components/layout/SideBySide';
import type { PresentationWizardStep } from '../presentationConstants';
import type { StepProps } from '../wizard/usePresentationWizard';

/** Moves to the neighbouring steps without saving anything. */
export function StepButtons({ wizard, next }: StepProps & { next?: string }) {
  const { step, setStep } = wizard;
  const move = (by: number) => setStep((step + by) as PresentationWizardStep);
  return (
    <SideBySide>
      <Button wide variant="outline" title="Назад" onPress={() => move(-1)} />
      {next ? <Button wide title={next} onPress={() => move(1)} /> : null}
    </SideBySide>
  );
}

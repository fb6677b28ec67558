import Sparkles from 'lucide-react-native/icons/sparkles';
import { Button } from '@/components/controls/Button';
import { Notice } from '@/components/display/Notice';
import { useFormChanged, useFormValue } from '@/data/useRecordForm';
import type { StepProps } from '../wizard/usePresentationWizard';

/** Starts the generation, or retries it after a failure. */
export function StartButton({ wizard, title }: StepProps & { title: string }) {
  const { form, saveM } = wizard.design;
  const { startM, statusFailed } = wizard.generation;
  const themeId = useFormValue(form, 'designThemeId');
  const isUnsaved = useFormChanged(form);
  const idleTitle = statusFailed ? 'Повторить генерацию' : title;
  return (
    <>
      <Button
        main
        icon={Sparkles}
        title={startM.isPending ? 'Запуск…' : idleTitle}
        busy={startM.isPending}
        disabled={!themeId || !form.isLoaded || saveM.isPending}
        onPress={() => startM.mutate()}
      />
      {isUnsaved && (
        <Notice
          tone="warning"
          text="Выбранный дизайн не сохранён. Генерация использует сохранённый последним."
        />
      )}
    </>
  );
}

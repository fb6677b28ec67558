import Sparkles from 'lucide-react-native/icons/sparkles';
import { Button } from '@/components/controls/Button';
import { Hint } from '@/components/display/Hint';
import { Notice } from '@/components/display/Notice';
import { useFormChanged } from '@/data/useRecordForm';
import { askToConfirm } from '@/toast/systemAlert';
import type { StepProps } from '../wizard/usePresentationWizard';

/** Starts the generation, or retries it after a failure. It uses the design that was saved last. */
export function StartButton({ wizard, title }: StepProps & { title: string }) {
  const { form, saveM } = wizard.design;
  const { startM, statusFailed, isJobRunning } = wizard.generation;
  const hasSavedTheme = Boolean(wizard.presentation?.designThemeId);
  const isUnsaved = useFormChanged(form);
  const { form: slidesForm, isRewriting } = wizard.structure;
  const hasUnsavedSlides = useFormChanged(slidesForm);
  const idleTitle = statusFailed ? 'Повторить генерацию' : title;
  const start = () => {
    if (!wizard.result.statusReady) return startM.mutate();
    askToConfirm(
      'Заменить слайды?',
      'Новые слайды заменят нынешние, вместе с картинками и правками в них.',
      'Заменить',
      startM.mutate,
    );
  };
  return (
    <>
      <Button
        main
        icon={Sparkles}
        title={startM.isPending ? 'Запуск…' : idleTitle}
        busy={startM.isPending}
        // The slides are written from what the server has by then.
        disabled={!hasSavedTheme || saveM.isPending || isRewriting || isJobRunning}
        onPress={start}
      />
      {wizard.presentation && !hasSavedTheme && (
        <Hint onPage>Сначала выберите и сохраните тему.</Hint>
      )}
      {hasSavedTheme && isUnsaved && (
        <Notice
          tone="warning"
          text="Выбранный дизайн не сохранён. Генерация использует сохранённый последним."
        />
      )}
      {hasUnsavedSlides && (
        <Notice
          tone="warning"
          text="Правки слайдов не сохранены и в презентацию не войдут. Утвердите их на шаге «Структура»."
        />
      )}
    </>
  );
}

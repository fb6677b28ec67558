import { useQuery } from '@tanstack/react-query';
import {
  getPresentation,
  getPresentationDesignCatalog,
  type Presentation,
  updatePresentationDesign,
} from '@/api/presentationsApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { presentationKeys } from '../presentationKeys';
import type { WizardBase } from './useWizardBase';

const toFields = ({ designThemeId, brand }: Partial<Presentation>) => ({
  designThemeId: designThemeId ?? '',
  mood: brand?.mood ?? '',
});

const toBody = ({ designThemeId, mood }: ReturnType<typeof toFields>, { brand }: Presentation) => ({
  designThemeId,
  brand: { ...brand, mood: mood || null },
});

export function useDesign({ id, record, step, detailQ, say, inMessageLine }: WizardBase) {
  const catalogQ = useQuery({
    queryKey: presentationKeys.catalog,
    queryFn: getPresentationDesignCatalog,
    enabled: step === 4,
  });
  const themes = catalogQ.data?.themes ?? [];
  const moods = catalogQ.data?.moods ?? [];
  const form = useRecordForm({ record, query: detailQ, toFields, empty: toFields({}) });

  const chooseMood = (mood: string) => {
    const designThemeId = moods.find(({ key }) => key === mood)?.themeKey;
    form.set(designThemeId ? { mood, designThemeId } : { mood });
  };

  const saveM = useAction(
    async () => {
      await form.saveAll(
        () => getPresentation(id),
        toBody,
        (design) => updatePresentationDesign(id, design),
      );
      say('Дизайн сохранён');
    },
    { ...inMessageLine, record },
  );

  return { catalogQ, themes, moods, form, chooseMood, saveM };
}

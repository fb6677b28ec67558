import { useQuery } from '@tanstack/react-query';
import {
  getPresentationDesignCatalog,
  type Presentation,
  updatePresentationDesign,
} from '@/api/presentationsApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { cacheChange, refresh } from '@/lib/queryClient';
import { presentationKeys } from '../presentationKeys';
import type { WizardBase } from './useWizardBase';

const toFields = ({ designThemeId, brand }: Partial<Presentation>) => ({
  designThemeId: designThemeId ?? '',
  mood: brand?.mood ?? '',
});

export function useDesign({ id, step, record, detailQ, say, inMessageLine }: WizardBase) {
  const catalogQ = useQuery({
    queryKey: presentationKeys.catalog,
    queryFn: getPresentationDesignCatalog,
    enabled: step === 4,
  });
  const themes = catalogQ.data?.themes ?? [];
  const moods = catalogQ.data?.moods ?? [];
  const form = useRecordForm({ query: detailQ, toFields, empty: toFields({}) });

  const chooseMood = (mood: string) => {
    const designThemeId = moods.find(({ key }) => key === mood)?.themeKey;
    form.set(designThemeId ? { mood, designThemeId } : { mood });
  };

  const saveM = useAction(async () => {
    await form.submit(async ({ designThemeId, mood }) => {
      const change = {
        designThemeId,
        brand: { ...record?.brand, mood: mood || null },
      };
      await updatePresentationDesign(id, change);
      cacheChange<Presentation>(presentationKeys.detail(id), change);
    });
    say('Дизайн сохранён');
    await refresh(presentationKeys.detail(id));
  }, inMessageLine);

  return { catalogQ, themes, moods, form, chooseMood, saveM };
}

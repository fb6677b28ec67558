import type { RequisitesPipeline, TemplateSampleResult } from '@/api/documentsApi';

/** A response that the app shows without interpreting it; empty when there is none. */
export const asJsonText = (response: unknown) =>
  typeof response === 'string' ? response : JSON.stringify(response ?? undefined, null, 2) || '';

/** For a response that has to say something: without a text the action fails with its own words. */
export function someJsonText(response: unknown) {
  const text = asJsonText(response);
  if (!text.trim()) throw new Error('');
  return text;
}

function stagesOf(pipeline: RequisitesPipeline, names: [string, string, string]) {
  const ran = [pipeline.placeholderApplied, pipeline.ruleBasedApplied, pipeline.aiFallbackApplied];
  return names.filter((_, index) => ran[index]);
}

// A toast replaces the one before it, so the lines of one outcome share a toast.
const asOneToast = (...lines: (string | false | null | undefined)[]) =>
  lines.filter(Boolean).join('\n');

export function requisitesAppliedMessage(pipeline: RequisitesPipeline) {
  const stages = stagesOf(pipeline, ['placeholder', 'targeted replace', 'AI fallback']).join(
    ' -> ',
  );
  const tail = pipeline.partiesTailFinalized ? ' + финализация' : '';
  return asOneToast(
    'Реквизиты применены',
    (stages || tail) && `Режим: ${stages || 'без замен'}${tail}`,
    pipeline.aiFallbackReason && `AI fallback: ${pipeline.aiFallbackReason}`,
  );
}

export function copyAppliedMessage(pipeline: RequisitesPipeline) {
  const stages = stagesOf(pipeline, ['placeholder', 'replace', 'AI']).join(' → ');
  return asOneToast('Копия документа применена к контрагенту', stages && `Режим: ${stages}`);
}

type Outcome = { text: string; isError?: boolean; documentId?: string };

/** Why the sample gives no document, or null. */
export function sampleRefusal(
  result: TemplateSampleResult | null,
  templateKey?: string,
): Outcome | null {
  if (result?.status === 'blocked_validation') {
    const reasons = (result.validation?.critical ?? []).join(' ');
    return { text: `Экспорт/генерация заблокированы: ${reasons}`, isError: true };
  }
  if (result?.status !== 'no_sample_match') return null;
  if (result.reason !== 'missing_sample_file') {
    return { text: 'Образец не применился: совпадение не найдено.' };
  }
  const key = templateKey ? ` "${templateKey}"` : '';
  return {
    text: `Невозможно создать по образцу: для шаблона${key} не найден файл-образец.`,
    isError: true,
  };
}

export function finalizationOutcome(
  result: TemplateSampleResult | null,
  templateKey?: string,
): Outcome {
  const refusal = sampleRefusal(result, templateKey);
  if (refusal) return refusal;
  return result?.status === 'matched_sample' && result.documentId
    ? { text: 'Документ по образцу создан', documentId: result.documentId }
    : { text: 'Финализация выполнена' };
}

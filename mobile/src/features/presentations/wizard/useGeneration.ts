import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import {
  getPresentationGenerateLatestJob,
  type PresentationGenerateJob,
  retryPresentationGenerate,
  startPresentationGenerate,
} from '@/api/presentationsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { refresh } from '@/lib/queryClient';
import { usePollInterval } from '@/navigation/usePollInterval';
import { presentationKeys } from '../presentationKeys';
import { nullIfMissing } from './nullIfMissing';
import type { WizardBase } from './useWizardBase';

const isJobActive = (job: PresentationGenerateJob | null | undefined) =>
  job?.status === 'queued' || job?.status === 'running';

const refreshOutcome = (id: string) =>
  refresh(
    presentationKeys.detail(id),
    presentationKeys.slides(id),
    presentationKeys.exports(id),
    presentationKeys.lists,
    presentationKeys.entities,
  );

export function useGeneration({ id, step, setStep, record, say, inMessageLine }: WizardBase) {
  const isGenerating = record?.status === 'generating';
  const statusFailed = record?.status === 'failed';
  const pollInterval = usePollInterval(2000);
  const jobQ = useQuery({
    queryKey: presentationKeys.job(id),
    queryFn: () => getPresentationGenerateLatestJob(id).catch(nullIfMissing),
    enabled: step === 5 || (step === 6 && isGenerating),
    refetchInterval: ({ state }) => isJobActive(state.data) && pollInterval,
  });
  // An empty response is parsed as an object without members.
  const job = jobQ.data?.status ? jobQ.data : null;

  const isActive = isJobActive(job);
  const endedAt = job && !isActive ? jobQ.dataUpdatedAt : null;
  const wasActive = useRef(false);
  useEffect(() => {
    // A job can also end before its first poll; then only the record's status shows that it ran.
    if (endedAt !== null && (wasActive.current || isGenerating)) void refreshOutcome(id);
    wasActive.current = isActive;
  }, [id, endedAt, isActive, isGenerating]);

  const startM = useAction(async () => {
    // Only the record tells a first start from a retry.
    if (!record) throw new Error('Данные ещё не загружены');
    await (statusFailed ? retryPresentationGenerate(id) : startPresentationGenerate(id));
    say('Генерация запущена');
    setStep(5);
    await invalidate('presentation', presentationKeys.job(id), presentationKeys.detail(id));
  }, inMessageLine);

  return { jobQ, job, statusFailed, startM };
}

import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import {
  applyEvaluationPreset,
  getEvaluationSummaryForUser,
  getTimesheetSummaryForUser,
  listEvaluationPresets,
  runEvaluationForUser,
} from '@/api/peopleApi';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import type { UtcRange } from '@/format/utcBounds';
import { useToday } from '@/lib/useToday';
import { notifyInfo } from '@/toast';
import { fewAtATime } from '../fewAtATime';
import { peopleKeys } from '../peopleKeys';
import type { PeopleDirectory } from '../usePeopleDirectory';
import { type EvaluationPeriod, evaluationRangeOf } from './evaluationRange';

async function loadRow(userId: string, { from, to }: UtcRange) {
  const [evaluationSummary, timesheetSummary] = await Promise.all([
    getEvaluationSummaryForUser(userId, from, to),
    getTimesheetSummaryForUser(userId, from, to),
  ]);
  return { userId, evaluationSummary, timesheetSummary };
}

export type EvaluationRegistryRow = Awaited<ReturnType<typeof loadRow>>;

export type EvaluationRegistry = ReturnType<typeof useEvaluationRegistry>;

export function useEvaluationRegistry(s: PeopleDirectory, isShown: boolean) {
  const today = useToday();
  const [evaluationRegistryPeriod, setEvaluationRegistryPeriod] =
    useState<EvaluationPeriod>('month');
  const [from, setEvaluationRegistryFrom] = useState(today);
  const [to, setEvaluationRegistryTo] = useState(today);
  const range = evaluationRangeOf(evaluationRegistryPeriod, today, { from, to });

  const userIds = s.employeeProfilesList
    .filter(({ jobDescriptionDocumentId }) => jobDescriptionDocumentId)
    .map(({ userId }) => String(userId));
  const evaluationRegistryRowsQ = useQuery({
    queryKey: peopleKeys.forEach(peopleKeys.evaluationRows, userIds, range),
    queryFn: ({ signal }) => fewAtATime(userIds, (userId) => loadRow(userId, range), signal),
    enabled: isShown && s.employeeProfilesQ.data !== undefined,
  });
  const evaluationPresets = useList(
    { queryKey: ['evaluationPresets'], queryFn: listEvaluationPresets },
    isShown,
  );

  const applyEvaluationPresetM = useAction(
    (key: string) => applyEvaluationPreset(key).then(() => notifyInfo('Пресет применён')),
    // The company has one preset, so the one tapped last must arrive last.
    { record: ['evaluation', 'preset'] },
  );
  const runEvaluationForUserM = useAction(
    (userId: string) => runEvaluationForUser(userId).then(() => notifyInfo('Оценка запущена')),
    { record: (userId) => ['evaluation', userId] },
  );

  return {
    evaluationRegistryPeriod,
    setEvaluationRegistryPeriod,
    evaluationRegistryFrom: from,
    setEvaluationRegistryFrom,
    evaluationRegistryTo: to,
    setEvaluationRegistryTo,
    evaluationRegistryRowsQ,
    evaluationPresets,
    applyEvaluationPresetM,
    runEvaluationForUserM,
  };
}

import ChartColumn from 'lucide-react-native/icons/chart-column';
import Play from 'lucide-react-native/icons/play';
import { ChipRow } from '@/components/controls/Chips';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { MobileDateField } from '@/components/dateTimeFields';
import { AppText } from '@/components/display/AppText';
import { PersonRow } from '@/components/display/PersonRow';
import { SideBySide } from '@/components/layout/SideBySide';
import { ListState } from '@/components/lists/ListState';
import { pageList } from '@/components/page/pageList';
import { orDash } from '@/format/peopleLabels';
import { employeeLabel } from '@/format/peopleUtils';
import { OptionChips } from '../OptionChips';
import type { PeopleDirectory } from '../usePeopleDirectory';
import type { EvaluationRegistry, EvaluationRegistryRow } from './useEvaluationRegistry';

const PERIODS = [
  { id: 'month', label: 'Месяц' },
  { id: 'day', label: 'День' },
  { id: 'week', label: 'Неделя' },
  { id: 'period', label: 'Период' },
  { id: 'company', label: 'Компания' },
] as const;

type RegistryState = PeopleDirectory & EvaluationRegistry;

export const evaluationList = (s: RegistryState) =>
  pageList({
    key: 'eval',
    blockId: 'eval',
    head: <RegistryHead s={s} />,
    data: s.evaluationRegistryRowsQ.data ?? [],
    keyExtractor: ({ userId }) => userId,
    Row: RegistryRow,
    shared: { profiles: s.profileByUserId, onRun: s.runEvaluationForUserM.mutate },
    foot: (
      <OptionChips
        label="Пресеты"
        options={s.evaluationPresets.items.map(({ key, id, name }) => ({
          id: String(key ?? id),
          label: name || key || '',
        }))}
        query={s.evaluationPresets.query}
        value={null}
        onChange={s.applyEvaluationPresetM.mutate}
      />
    ),
  });

function RegistryHead({ s }: { s: RegistryState }) {
  const rowsQ = s.evaluationRegistryRowsQ;
  return (
    <>
      <ChipRow
        options={PERIODS}
        value={s.evaluationRegistryPeriod}
        onChange={s.setEvaluationRegistryPeriod}
      />
      {s.evaluationRegistryPeriod === 'period' && (
        <SideBySide>
          <MobileDateField
            value={s.evaluationRegistryFrom}
            onChange={s.setEvaluationRegistryFrom}
          />
          <MobileDateField value={s.evaluationRegistryTo} onChange={s.setEvaluationRegistryTo} />
        </SideBySide>
      )}
      <ListState
        query={s.employeeProfilesQ.data ? rowsQ : s.employeeProfilesQ}
        isEmpty={rowsQ.data?.length === 0}
        loadingText="Загрузка…"
        emptyIcon={ChartColumn}
        emptyText="Реестр пуст. Отображаются только сотрудники с назначенным регламентом."
      />
    </>
  );
}

type RegistryRowProps = {
  item: EvaluationRegistryRow;
  profiles: PeopleDirectory['profileByUserId'];
  onRun: (userId: string) => void;
};

function RegistryRow({ item, profiles, onRun }: RegistryRowProps) {
  const profile = profiles.get(item.userId);
  const metrics = item.evaluationSummary?.metrics;
  const hint = item.evaluationSummary?.nextStepHint;
  const hours = item.timesheetSummary?.totals?.approxWorkedHours ?? 0;
  return (
    <>
      <PersonRow
        name={employeeLabel(profile)}
        subtitle={`${profile?.position || '—'} · часы ${hours} · сроки ${orDash(metrics?.deadlineComplianceRate)}%`}
        value={orDash(metrics?.efficiencyScore)}
      />
      {hint ? (
        <AppText kind="second" tone="textSecondary">
          {hint}
        </AppText>
      ) : null}
      <RowActions>
        <RowAction icon={Play} title="Запустить оценку" onPress={() => onRun(item.userId)} />
      </RowActions>
    </>
  );
}

import { Pill, type PillTone } from '@/components/display/Pill';
import { employeeStatusLabelRu, getProfileStatusLabel } from '@/format/peopleUtils';

const TONES: Record<string, PillTone> = {
  active: 'good',
  on_leave: 'warning',
  dismissed: 'bad',
  fired: 'bad',
};

export function EmployeeStatusPill({ status }: { status: string | null | undefined }) {
  const label = status === 'fired' ? employeeStatusLabelRu(status) : getProfileStatusLabel(status);
  return <Pill text={`Статус: ${label}`} tone={TONES[status ?? '']} />;
}

import type { Project } from '@/api/projectsApi';
import { formatNumberRu, type MoneyValue } from '@/format/formatMoneyNumber';
import { formatLocalDateRu } from '@/format/localDate';
import { amountOf } from '../projectFigures';

export const roubles = (value: MoneyValue) => `${formatNumberRu(amountOf(value), 3)}\u00a0₽`;

export function deadlineDay({ deadlineAt }: Project, absent: string) {
  const time = Date.parse(deadlineAt ?? '');
  return Number.isNaN(time) ? absent : formatLocalDateRu(new Date(time));
}

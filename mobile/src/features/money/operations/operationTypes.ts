import type { OperationType } from '@/api/money/operations';

export const OPERATION_TYPES: { id: OperationType; label: string }[] = [
  { id: 'income', label: 'Приход' },
  { id: 'expense', label: 'Расход' },
];

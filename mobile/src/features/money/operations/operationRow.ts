import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { MoneyOperation } from '@/api/money/operations';
import { space } from '@/theme/scale';
import type { OperationPlace } from '../state/useOperationEditing';
import type { MoneyScreenState } from '../useMoneyScreenState';

/** The part of the state that operation rows read, so that other changes don't re-render them. */
export type OperationRowState = Pick<
  MoneyScreenState,
  | 'accountById'
  | 'accountNameById'
  | 'itemNameById'
  | 'counterpartyNameById'
  | 'cashOrderM'
  | 'canManageMoney'
  | 'canEmployeeEditOp'
  | 'canShowEditOperation'
  | 'startEditOperation'
  | 'deleteOpAiM'
  | 'requestDeleteOperation'
> & {
  place: OperationPlace;
  /** The operation whose edit form is open in this list. */
  edited: { id: string; form: ReactNode } | null;
};

export type OperationRowProps = OperationRowState & { item: MoneyOperation };

/** Styles shared by the rows of operations. */
export const operationRow = StyleSheet.create({
  facts: { gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
});

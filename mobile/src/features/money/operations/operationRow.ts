import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { MoneyOperation } from '@/api/money/operations';
import { space } from '@/theme/scale';
import type { MoneyDirectories } from '../state/useMoneyDirectories';
import type { MoneyExports } from '../state/useMoneyExports';
import type { MoneyRights } from '../state/useMoneyRights';
import type { OperationEditing, OperationPlace } from '../state/useOperationEditing';

/** The part of the state that operation rows read, so that other changes don't re-render them. */
export type OperationRowState = Pick<
  MoneyRights & MoneyDirectories & OperationEditing,
  | 'accountById'
  | 'itemNameById'
  | 'counterpartyNameById'
  | 'canManageMoney'
  | 'canEmployeeEditOp'
  | 'canShowEditOperation'
  | 'startEditOperation'
  | 'requestDeleteOperation'
> & {
  openCashOrder: MoneyExports['cashOrderM']['mutate'];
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

import { createContext } from 'react';
import type { OperationOffset } from './moneyRows';
import type { MoneyScreenState } from './useMoneyScreenState';

/** The screen state, for rows that the list renders outside the screen component. */
export const MoneyStateContext = createContext<MoneyScreenState | null>(null);

/** The part of the state that operation rows read, so that other changes don't re-render them. */
export type OperationRowState = Pick<
  MoneyScreenState,
  | 'accountById'
  | 'accountNameById'
  | 'itemNameById'
  | 'counterpartyNameById'
  | 'cashOrderBusyId'
  | 'openCashOrderPdf'
  | 'canManageMoney'
  | 'canEmployeeEditOp'
  | 'canShowEditOperation'
  | 'editOp'
  | 'startEditOperation'
  | 'deleteOpAiM'
  | 'requestDeleteOperation'
> & { formPlace: OperationOffset | null };

export const OperationRowContext = createContext<OperationRowState | null>(null);

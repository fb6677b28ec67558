import { createContext } from 'react';
import type { OperationPlace } from './moneyRows';
import type { MoneyScreenState } from './useMoneyScreenState';

/** The screen's record for what the page's list draws from outside the component. */
export const MoneyRecord = createContext<MoneyScreenState | null>(null);

/** What the operations read of it: thousands of rows are not drawn again for the rest. */
export type OperationsRecord = Pick<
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
> & { formPlace: OperationPlace | null };

export const OperationsRecord = createContext<OperationsRecord | null>(null);

import { createContext, type ReactNode, useContext } from 'react';
import type { MoneyScreenState } from './useMoneyScreenState';

/** What the rows of the page read: nothing that changes while somebody types. */
type RowsRecord = Pick<
  MoneyScreenState,
  | 'itemNameById'
  | 'counterpartyNameById'
  | 'accountNameById'
  | 'accountById'
  | 'cashOrderBusyId'
  | 'openCashOrderPdf'
  | 'shareCashOrderPdf'
  | 'canEmployeeEditOp'
  | 'canShowEditOperation'
  | 'startEditOperation'
  | 'canDeleteOperation'
  | 'requestDeleteOperation'
  | 'setDrilldownItemId'
> & { editedId: string | null; isDeletingOperation: boolean };

const Rows = createContext<RowsRecord | null>(null);
const Whole = createContext<MoneyScreenState | null>(null);

function found<T>(record: T | null): T {
  if (!record) throw new Error('A row of the money page stands outside the page');
  return record;
}

export const useRowsRecord = () => found(useContext(Rows));

/** The screen's record as it is at this moment; its reader is drawn anew at each keystroke. */
export const useMoneyRecord = () => found(useContext(Whole));

/**
 * The screen's record for the rows of its list. A list may hold thousands of them, so they get a
 * share of it that keeps its identity while the user types into a form.
 */
export function MoneyRecords({ s, children }: { s: MoneyScreenState; children: ReactNode }) {
  const {
    itemNameById,
    counterpartyNameById,
    accountNameById,
    accountById,
    cashOrderBusyId,
    openCashOrderPdf,
    shareCashOrderPdf,
    canEmployeeEditOp,
    canShowEditOperation,
    startEditOperation,
    canDeleteOperation,
    requestDeleteOperation,
    setDrilldownItemId,
  } = s;
  const editedId = s.editOp?.id ?? null;
  const isDeletingOperation = s.deleteOpAiM.isPending;
  return (
    <Whole value={s}>
      <Rows
        value={{
          itemNameById,
          counterpartyNameById,
          accountNameById,
          accountById,
          cashOrderBusyId,
          openCashOrderPdf,
          shareCashOrderPdf,
          canEmployeeEditOp,
          canShowEditOperation,
          startEditOperation,
          canDeleteOperation,
          requestDeleteOperation,
          setDrilldownItemId,
          editedId,
          isDeletingOperation,
        }}
      >
        {children}
      </Rows>
    </Whole>
  );
}

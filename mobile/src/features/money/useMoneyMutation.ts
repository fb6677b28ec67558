import { useMutation } from '@tanstack/react-query';
import { notifyInfo } from '../../toast';
import { type MoneyFamily, refreshMoney } from './moneyKeys';
import { moneyMutationOnError } from './moneyMutationOnError';

type Change<Argument, Result> = {
  send: (argument: Argument) => Promise<Result>;
  /** The toast of a success. */
  done: string;
  refresh: readonly MoneyFamily[];
  /** At once after a success. */
  onDone?: (result: Result, argument: Argument) => void;
  /** When the screen shows the change. */
  onShown?: (result: Result, argument: Argument) => void;
};

/** A change of money. It counts as running until the lists that show it are fetched again. */
export const useMoneyMutation = <Argument = void, Result = unknown>({
  send,
  done,
  refresh,
  onDone,
  onShown,
}: Change<Argument, Result>) =>
  useMutation({
    mutationFn: send,
    onSuccess: async (result, argument) => {
      notifyInfo(done);
      onDone?.(result, argument);
      await refreshMoney(...refresh);
      onShown?.(result, argument);
    },
    onError: moneyMutationOnError,
  });

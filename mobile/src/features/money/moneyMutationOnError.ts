import { extractErrorMessage, notifyError } from '../../toast';

/** Every failed change of the money screen ends as a toast with the reason. */
export const moneyMutationOnError = (error: Error) =>
  notifyError(extractErrorMessage(error, error.message));

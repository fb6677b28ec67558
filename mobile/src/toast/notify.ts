import { emitAppToast } from './appToast';

export const notifyError = (message: string) => emitAppToast(message, 'error');
export const notifySuccess = (message: string) => emitAppToast(message, 'success');
export const notifyInfo = (message: string) => emitAppToast(message, 'success');

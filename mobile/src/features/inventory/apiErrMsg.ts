import { reasonOr } from '@/lib/errorTexts';

/** The server's reason, or what the app itself has to say; every other refusal shows the fallback. */
export const apiErrMsg = (error: unknown, fallback: string) => reasonOr(fallback)(error);

/** `apiErrMsg` as the `errorText` of an action. */
export const refusalOr = (fallback: string) => (error: unknown) => apiErrMsg(error, fallback);

import { refusalReason } from '@/lib/errorTexts';

/** The server's reason; every other failure shows the fallback. */
export const apiErrMsg = (error: unknown, fallback: string) => refusalReason(error) || fallback;

/** `apiErrMsg` as the `errorText` of an action. */
export const refusalOr = (fallback: string) => (error: unknown) => apiErrMsg(error, fallback);

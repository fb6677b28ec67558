import { isRecord } from '@/format/looseValues';
import { ApiRequestError } from '@/lib/apiClient';

export type AuthCompanyChoice = { companyId: string; roleInCompany: string; name?: string };

export type AuthApiErrorInfo = {
  message: string;
  code?: string;
  companies?: AuthCompanyChoice[];
  nextAction?: { code?: string; message?: string };
};

const UNKNOWN_FAILURE = 'Запрос не выполнен';

const textOrAbsent = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Reads any failure of an account request; never fails itself. */
export function parseAuthApiError(error: unknown): AuthApiErrorInfo {
  try {
    const body = error instanceof ApiRequestError ? readBody(error.body) : null;
    if (isRecord(body)) {
      return {
        message: readMessage(body.message),
        code: textOrAbsent(body.code),
        companies: readCompanies(body.companies),
        nextAction: readNextAction(body.nextAction),
      };
    }
  } catch {
    // An unreadable body falls back to the error's own message.
  }
  return { message: (error instanceof Error && error.message) || UNKNOWN_FAILURE };
}

/** The options of an account action: its screen shows `error` in a banner. */
export const IN_BANNER = {
  report: 'none',
  errorText: (error: unknown) => formatSelfRegisterError(parseAuthApiError(error)),
} as const;

const readBody = (body: unknown): unknown => (typeof body === 'string' ? JSON.parse(body) : body);

function readMessage(message: unknown): string {
  if (Array.isArray(message)) return message.length > 0 ? String(message[0]) : UNKNOWN_FAILURE;
  return textOrAbsent(message) ?? UNKNOWN_FAILURE;
}

function readCompanies(companies: unknown): AuthCompanyChoice[] | undefined {
  if (!Array.isArray(companies)) return undefined;
  const choices = companies
    .filter(isRecord)
    .map(({ companyId, roleInCompany, name }) => ({
      companyId: String(companyId ?? ''),
      roleInCompany: String(roleInCompany ?? ''),
      name: textOrAbsent(name),
    }))
    .filter(({ companyId }) => companyId !== '');
  return choices.length > 0 ? choices : undefined;
}

function readNextAction(action: unknown): AuthApiErrorInfo['nextAction'] {
  if (!isRecord(action)) return undefined;
  const code = textOrAbsent(action.code);
  const message = textOrAbsent(action.message);
  return code === undefined && message === undefined ? undefined : { code, message };
}

/** When the e-mail is already registered, retrying won't help, so the text says what will. */
export function formatSelfRegisterError({ code, message, nextAction }: AuthApiErrorInfo): string {
  if (code !== 'AUTH_EMAIL_EXISTS') return message;
  return nextAction?.code === 'ACCEPT_INVITATION'
    ? 'Email уже зарегистрирован. Войдите в существующий аккаунт и примите приглашение.'
    : 'Email уже зарегистрирован. Войдите в существующий аккаунт или восстановите пароль.';
}

/** Options of `useAction` for the bot and telephony settings. */
export const ALERT_ON_FAILURE = {
  report: 'alert',
  errorText: 'Не удалось выполнить операцию',
} as const;

export const RETENTION_MONTHS = ['3', '6', '12', '24'];
export const DEFAULT_RETENTION_MONTHS = '12';

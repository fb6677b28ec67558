/** What no save of a firm replaces unseen: a wrong one sends money elsewhere. */
export const REQUISITES_REFUSALS = {
  inn: 'ИНН',
  bik: 'БИК',
  settlementAccount: 'расчётный счёт',
  correspondentAccount: 'корр. счёт',
};

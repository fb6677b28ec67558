export type BankCatalogEntry = {
  provider: string;
  label: string;
  available: boolean;
  hint: string;
};

export const SBER = 'sber_openapi';

export const BANK_CATALOG: readonly BankCatalogEntry[] = [
  { provider: SBER, label: 'Сбер', available: true, hint: 'Доступно сейчас' },
  { provider: 'tinkoff_openapi', label: 'Т-Банк', available: false, hint: 'Скоро' },
  { provider: 'modulbank_openapi', label: 'Модульбанк', available: false, hint: 'Скоро' },
  { provider: 'tochka_openapi', label: 'Точка', available: false, hint: 'Скоро' },
];

export const bankLabelForProvider = (provider: string) =>
  BANK_CATALOG.find((bank) => bank.provider === provider)?.label ?? provider;

export type FiscalProviderHint = { code: string; label: string };

/** Names no provider: the user types its code. */
export const OTHER = 'other';

export const FISCAL_PROVIDER_HINTS: readonly FiscalProviderHint[] = [
  { code: 'atol', label: 'АТОЛ Онлайн' },
  { code: 'evotor', label: 'Эвотор' },
  { code: 'shtrih_m', label: 'Штрих-М' },
  { code: 'dreamkas', label: 'Дримкас' },
  { code: 'mts_kassa', label: 'МТС Касса' },
  { code: 'orange_data', label: 'OrangeData (облачная фискализация)' },
  { code: 'platforma_ofd', label: 'Платформа ОФД' },
  { code: 'ofd_ru', label: 'ОФД.ру' },
  { code: 'taxcom', label: 'Такском (1-OFD)' },
  { code: 'first_ofd', label: 'Первый ОФД' },
  { code: 'kontur_ofd', label: 'Контур.ОФД' },
  { code: 'yandex_ofd', label: 'Яндекс ОФД' },
  { code: OTHER, label: 'Другой (ввести вручную)' },
];

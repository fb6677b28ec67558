import * as Print from 'expo-print';

/** Hands an HTML document to the system's print service, which ignores the page size in its CSS. */
export const printHtml = (html: string, orientation: 'portrait' | 'landscape'): Promise<void> =>
  Print.printAsync({ html, orientation });

import * as Print from 'expo-print';

/** Hands an HTML document to the system's print service. */
export const printHtml = (html: string): Promise<void> => Print.printAsync({ html });

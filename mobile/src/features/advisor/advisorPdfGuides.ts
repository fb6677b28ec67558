import { apiBaseUrl } from '@/platform/config';

export const ADVISOR_PDF_HOW_TO_USE = 'Как работать с AI Tavrix инструкция.pdf';
export const ADVISOR_PDF_BUSINESS_PREP = 'Инструкция как загрузить ваш бизнес в AI Tavrix.pdf';

/** The guides are public files of the API server and open without a session. */
export const advisorPdfHref = (fileName: string) =>
  `${apiBaseUrl()}/public/advisor-pdf/${encodeURIComponent(fileName)}`;

import type { QueryKey } from '@tanstack/react-query';
import {
  analyzeImportSession,
  buildPreviewImportSession,
  createImportSession,
  exportImportReportCsv,
  exportImportReportPdf,
  mapImportSession,
  parseImportSession,
  rollbackImportInventory,
  rollbackImportSession,
  uploadImportFile,
} from '@/api/importApi';
import { useAction } from '@/data/useAction';
import { useDownload } from '@/files/useDownload';
import { useUpload } from '@/files/useUpload';
import { queryClient, refresh } from '@/lib/queryClient';
import { pickDocuments } from '@/platform/filePickers';
import { extractErrorMessage, notifyError, notifyInfo } from '@/toast';
import { normalizeParseOutcome } from './importFormat';
import { IMPORT_TEMPLATES } from './importTemplates';
import { type ImportSessionState, refreshImportedRecords, type Wizard } from './useImportSession';

const FILE_TYPES = [
  'text/csv',
  'text/comma-separated-values',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-excel',
  'application/zip',
];

const pickImportFile = () =>
  pickDocuments({ types: FILE_TYPES }).then(
    (files) => files.map((file) => ({ ...file, name: file.name || 'import.csv' })),
    (error: unknown) => {
      notifyError(extractErrorMessage(error, 'Не удалось выбрать файл'));
      return [];
    },
  );

/** The requests that take a session from its creation to the report. */
export function useImportSteps({
  sessionId,
  kind,
  keys,
  open,
  isStillOpen,
  update,
}: ImportSessionState) {
  const failsWith = (errorText: string) => ({ subject: sessionId, errorText });
  const finish = async (text: string, patch: Partial<Wizard>, ...changed: QueryKey[]) => {
    if (!isStillOpen()) return;
    update(patch);
    notifyInfo(text);
    await refresh(keys.session, keys.status, ...changed);
  };

  const createSessM = useAction(
    async () => {
      open((await createImportSession(kind)).id);
      notifyInfo('Сессия создана');
    },
    { errorText: 'Не удалось создать сессию' },
  );

  const uploadM = useUpload(
    async ([file]) => {
      update({ selectedFileName: file.name });
      await uploadImportFile(sessionId, file);
      await finish('Файл загружен', { lastParse: null, lastCommit: null }, keys.issues);
      // The cached mappings are those of the previous file.
      void queryClient.resetQueries({ queryKey: keys.preview });
    },
    { ...failsWith('Загрузка не удалась'), pick: pickImportFile },
  );

  const parseM = useAction(async () => {
    const lastParse = normalizeParseOutcome(await parseImportSession(sessionId));
    await finish('Файл разобран', { lastParse, lastCommit: null }, keys.issues);
  }, failsWith('Разбор не удался'));

  const analyzeM = useAction(async () => {
    await analyzeImportSession(sessionId);
    await finish('Анализ завершён', { step: 'map' });
  }, failsWith('Анализ не удался'));

  const mapM = useAction(async () => {
    await mapImportSession(sessionId);
    await finish('Мэппинг построен', { step: 'preview' }, keys.preview);
  }, failsWith('Мэппинг не удался'));

  const buildPreviewM = useAction(async () => {
    await buildPreviewImportSession(sessionId);
    await finish('Предпросмотр подготовлен', { step: 'commit' }, keys.preview, keys.issues);
  }, failsWith('Предпросмотр не удался'));

  // A failed request may have changed records too, and only the session says why it failed.
  const changeRecords = (request: Promise<unknown>) =>
    request
      .catch((error: unknown) => {
        void refresh(keys.session, keys.status);
        throw error;
      })
      .finally(() => refreshImportedRecords(kind));

  const commitM = useAction(async () => {
    const { commit, label, successText } = IMPORT_TEMPLATES[kind];
    const payload = await changeRecords(commit(sessionId));
    await finish(successText, { lastCommit: { label, payload }, step: 'result' });
  }, failsWith('Проведение не удалось'));

  const rollbackM = useAction(async () => {
    const payload = await changeRecords(rollbackImportInventory(sessionId));
    await finish('Остатки импорта откатаны', { lastCommit: { label: 'Откат остатков', payload } });
  }, failsWith('Откат не удался'));

  const rollbackSessionM = useAction(async () => {
    const payload = await changeRecords(rollbackImportSession(sessionId));
    const lastCommit = { label: 'Откат сессии', payload };
    await finish('Сессия импорта откатана', { lastCommit, step: 'result' });
  }, failsWith('Откат сессии не удался'));

  const exportCsvM = useDownload(
    async () => ({ ...(await exportImportReportCsv(sessionId)), title: 'Экспорт CSV' }),
    {
      ...failsWith('Экспорт CSV не удался'),
      open: 'share',
      fallbackName: `import-report-${sessionId}.csv`,
    },
  );

  const exportPdfM = useDownload(
    async () => ({ ...(await exportImportReportPdf(sessionId)), title: 'Экспорт PDF' }),
    {
      ...failsWith('Экспорт PDF не удался'),
      open: 'share',
      fallbackName: `import-report-${sessionId}.pdf`,
    },
  );

  return {
    createSessM,
    uploadM,
    parseM,
    analyzeM,
    mapM,
    buildPreviewM,
    commitM,
    rollbackM,
    rollbackSessionM,
    exportCsvM,
    exportPdfM,
  };
}

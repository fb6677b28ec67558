import type { ModuleRouteParams } from '@/navigation/moduleRoutes';
import { useRouteParamsOnce } from '@/navigation/useRouteParamsOnce';
import { applyOpenToView } from './documentsOpenParam';
import type { DocumentsPageState } from './useDocumentsPageState';

const SECTION_TARGETS = [
  'open',
  'highlightDocId',
  'highlightEmailId',
  'projectId',
  'cpEdit',
] as const;

/** Whether the parameters lead past the hub. `counterpartyId` alone leads nowhere. */
export const hasSectionTarget = (params: ModuleRouteParams | undefined) =>
  SECTION_TARGETS.some((name) => params?.[name]);

/** Acts on a link. A later step overrides the view that an earlier one has chosen. */
export function useDocumentsRouteParams(m: DocumentsPageState, hideHub: () => void) {
  useRouteParamsOnce(
    [...SECTION_TARGETS, 'counterpartyId', 'showDirectoriesQuickMenu'],
    (params) => {
      if (!hasSectionTarget(params)) return;
      hideHub();

      if (params.open === 'goods-registry')
        m.navigateModule('inventory', { openSection: 'products' });
      else if (params.open) {
        const { view, hrHint, docsScope, ...filters } = applyOpenToView(
          params.open,
          params.counterpartyId,
        );
        m.goToView(view, { hr: hrHint, scope: docsScope, ...filters });
      }

      const projectId = params.projectId?.trim();
      if (projectId) {
        m.createForm.set({ projectId });
        m.goToView('documents_create', { hr: false });
      }

      const documentId = params.highlightDocId?.trim();
      if (documentId) m.openEditDoc({ id: documentId });

      const emailId = params.highlightEmailId?.trim();
      const counterpartyId = params.cpEdit?.trim() || (emailId && params.counterpartyId?.trim());
      // A counterparty's e-mail must not open in the next deal that the user unfolds.
      if (emailId && !counterpartyId) m.deals.setHighlightEmailId(emailId);
      if (counterpartyId && m.isManagerOrAbove) {
        m.goToView('counterparty_registry');
        m.openEditCounterparty(counterpartyId, emailId);
      }
    },
  );
}

import { createSessionStore } from '@/session/sessionStore';

type AdvisorUi = {
  selectedEntityId: string | null;
  selectedEntityType: string | null;
  setUiEntityContext(entity: { id: string | null; type: string | null }): void;
};

/** What the user is looking at, sent to the advisor as context. */
export const useAdvisorUiStore = createSessionStore<AdvisorUi>((set) => ({
  selectedEntityId: null,
  selectedEntityType: null,
  setUiEntityContext: ({ id, type }) => set({ selectedEntityId: id, selectedEntityType: type }),
}));

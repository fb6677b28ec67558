import { createSessionStore } from '@/session/sessionStore';

type LegalEntityFilter = {
  /** Empty: all legal entities. */
  legalEntityId: string;
  /** True once the user chose; until then the company's default may take over. */
  touched: boolean;
  setLegalEntityId(id: string, options?: { markTouched?: boolean }): void;
  syncFromProfile(defaultLegalEntityId?: string): void;
};

/** One filter for the dashboard, the money screen and the documents. */
export const useLegalEntityFilterStore = createSessionStore<LegalEntityFilter>((set, get) => ({
  legalEntityId: '',
  touched: false,
  setLegalEntityId: (legalEntityId, options) =>
    set({ legalEntityId, touched: options?.markTouched === false ? get().touched : true }),
  syncFromProfile: (defaultLegalEntityId) => {
    if (get().touched) return;
    set({ legalEntityId: defaultLegalEntityId?.trim() ? defaultLegalEntityId : '' });
  },
}));

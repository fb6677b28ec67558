import {
  createDealWizardDraft,
  type DealWizardDraftPayload,
  discardDealWizardDraft,
  updateDealWizardDraft,
} from '@/api/money/dealWizard';

export type ServerDraft = ReturnType<typeof newServerDraft>;

/** Nobody waits for it to succeed. */
export const discardDraft = (id: string) => discardDealWizardDraft(id).catch(() => undefined);

/** The draft on the server behind one opening of the wizard. What was left behind is deleted. */
export function newServerDraft() {
  let id = '';
  let isLeft = false;

  return {
    get id() {
      return id;
    },
    get isLeft() {
      return isLeft;
    },
    adopt(draftId: string) {
      if (!isLeft) id = draftId;
      else if (draftId) void discardDraft(draftId);
    },
    forget() {
      id = '';
    },
    /** Writes the form into the draft, which the first call makes. */
    async save(payload: DealWizardDraftPayload): Promise<string> {
      if (id) {
        await updateDealWizardDraft(id, payload);
        return id;
      }
      const made = await createDealWizardDraft(payload);
      const madeId = String(made?.id ?? '');
      if (!madeId) throw new Error('Не удалось создать черновик');
      this.adopt(madeId);
      return madeId;
    },
    /** The draft goes, whether its deletion succeeds or not. */
    async leave() {
      isLeft = true;
      if (id) await discardDraft(id);
      id = '';
    },
  };
}

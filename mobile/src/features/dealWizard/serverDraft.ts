import {
  createDealWizardDraft,
  type DealWizardDraftPayload,
  discardDealWizardDraft,
  updateDealWizardDraft,
} from '@/api/money/dealWizard';

export type ServerDraft = ReturnType<typeof newServerDraft>;

/** A failure is ignored: the user can do nothing about it. */
export const discardDraft = (id: string) => discardDealWizardDraft(id).catch(() => undefined);

/** The server draft of one opening of the wizard. One that arrives after leaving is deleted. */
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
    /** Writes the form into the draft, creating it on the first call. */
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
    /** Forgets the draft, whether or not its deletion succeeds. */
    async leave() {
      isLeft = true;
      if (id) await discardDraft(id);
      id = '';
    },
  };
}

import {
  createDealWizardDraft,
  type DealWizardDraftPayload,
  discardDealWizardDraft,
  updateDealWizardDraft,
} from '@/api/money/dealWizard';

export type ServerDraft = ReturnType<typeof newServerDraft>;

/** A failure is ignored: the user can do nothing about it. */
export const discardDraft = (id: string) =>
  void (id && discardDealWizardDraft(id).catch(() => undefined));

/** The server draft of one opening of the wizard. */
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
    /** Takes the place of the former draft. One that arrives after leaving is deleted. */
    adopt(draftId: string) {
      discardDraft(isLeft ? draftId : id);
      if (!isLeft) id = draftId;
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
    leave() {
      isLeft = true;
      discardDraft(id);
      id = '';
    },
  };
}

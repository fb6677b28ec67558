import type { ReactNode, RefObject } from 'react';
import { AppModal } from '@/components/modals/AppModal';
import { ModalBar } from '@/components/modals/ModalBar';
import { Page } from '@/components/page/Page';
import type { Leaving } from '@/data/leaveForm';
import { useAskOnBack } from '@/uiVisibility';
import { type ProjectDetailState, useProjectDetailState } from '../useProjectDetailState';
import { ProjectCardBody } from './ProjectCardBody';

export type ProjectCardProps = {
  projectId: string;
  /** An e-mail to open first in the card's mail section. */
  highlightEmailId?: string | null;
  onClose: () => void;
  /** After the project was deleted, and after `onClose`. */
  onDeleted?: () => void;
  /** Part of the host's page instead of a full-screen modal. */
  embedded?: boolean;
  /** Filled in by the card, for a host that shows another project in its place or can be left. */
  unsavedRef?: RefObject<Leaving | null>;
};

export function ProjectCard({
  projectId,
  highlightEmailId,
  onClose,
  onDeleted,
  embedded,
  unsavedRef,
}: ProjectCardProps) {
  const s = useProjectDetailState(projectId, { onClose, onDeleted, unsavedRef });
  const body = <ProjectCardBody s={s} highlightEmailId={highlightEmailId} />;
  return embedded ? body : <CardModal s={s}>{body}</CardModal>;
}

function CardModal({ s, children }: { s: ProjectDetailState; children: ReactNode }) {
  // The host of an embedded card asks by itself, also while the card is folded.
  useAskOnBack(s.unsaved);
  const title = s.project?.name || 'Проект';
  return (
    <AppModal visible animation="slide" label={title} onClose={s.close}>
      <ModalBar title={title} />
      <Page>{children}</Page>
    </AppModal>
  );
}

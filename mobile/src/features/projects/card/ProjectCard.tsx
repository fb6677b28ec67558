import { AppModal } from '@/components/modals/AppModal';
import { ModalBar } from '@/components/modals/ModalBar';
import { Page } from '@/components/page/Page';
import { useProjectDetailState } from '../useProjectDetailState';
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
};

export function ProjectCard({
  projectId,
  highlightEmailId,
  onClose,
  onDeleted,
  embedded,
}: ProjectCardProps) {
  const s = useProjectDetailState(projectId, { onClose, onDeleted });
  const body = <ProjectCardBody s={s} highlightEmailId={highlightEmailId} onClose={onClose} />;
  if (embedded) return body;
  const title = s.project?.name || 'Проект';
  return (
    <AppModal visible animation="slide" label={title} onClose={onClose}>
      <ModalBar title={title} />
      <Page>{body}</Page>
    </AppModal>
  );
}

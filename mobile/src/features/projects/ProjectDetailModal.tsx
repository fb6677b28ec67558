import { useWindowDimensions, View } from 'react-native';
import { AppModal } from '@/components/modals/AppModal';
import { ModalBar } from '@/components/modals/ModalBar';
import { Page } from '@/components/page/Page';
import { space } from '@/theme/scale';
import { PageCards } from '@/uiVisibility/pageCardContext';
import { ProjectCardBody } from './card/ProjectCardBody';
import { useProjectDetailState } from './useProjectDetailState';

type ProjectDetailModalProps = {
  /** Without one nothing shows. */
  projectId: string | null;
  /** An e-mail to open first in the card's mail section. */
  highlightEmailId?: string | null;
  onClose: () => void;
  /** After the project was deleted, and after `onClose`. */
  onDeleted?: () => void;
  /** Part of the host's page instead of a full-screen modal. */
  embedded?: boolean;
};

/** Everything about one project: details, members, documents, mail, money and tasks. */
export function ProjectDetailModal({ projectId, ...props }: ProjectDetailModalProps) {
  if (!projectId) return null;
  return (
    // The card's sections fold even where the host's page shows one card at a time.
    <PageCards value={null}>
      <ProjectCard key={projectId} projectId={projectId} {...props} />
    </PageCards>
  );
}

function ProjectCard({
  projectId,
  highlightEmailId,
  onClose,
  onDeleted,
  embedded,
}: ProjectDetailModalProps & { projectId: string }) {
  const s = useProjectDetailState(projectId, { onClose, onDeleted });
  const { height } = useWindowDimensions();
  const body = <ProjectCardBody s={s} highlightEmailId={highlightEmailId} onClose={onClose} />;
  // Tall from the start, so that the host can scroll it to the top while it is still loading.
  if (embedded) return <View style={{ gap: space.m, minHeight: height * 0.7 }}>{body}</View>;
  const title = s.project?.name || 'Проект';
  return (
    <AppModal visible animation="slide" label={title} onClose={onClose}>
      <ModalBar title={title} />
      <Page>{body}</Page>
    </AppModal>
  );
}

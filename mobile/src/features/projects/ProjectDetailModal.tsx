import { useWindowDimensions, View } from 'react-native';
import { lazyModal, lazyScreen } from '@/components/layout/lazyScreen';
import { space } from '@/theme/scale';
import { PageCards } from '@/uiVisibility/pageCardContext';
import type { ProjectCardProps } from './card/ProjectCard';
import { ProjectLoading } from './card/ProjectLoading';

const loadCard = () => import('./card/ProjectCard').then((m) => m.ProjectCard);
const EmbeddedCard = lazyScreen(loadCard, ProjectLoading);
const ModalCard = lazyModal(loadCard);

type ProjectDetailModalProps = Omit<ProjectCardProps, 'projectId'> & {
  /** Without one nothing shows. */
  projectId: string | null;
};

/** Everything about one project: details, members, documents, mail, money and tasks. */
export function ProjectDetailModal({ projectId, ...props }: ProjectDetailModalProps) {
  const { height } = useWindowDimensions();
  if (!projectId) return null;
  return (
    // The card's sections fold even where the host's page shows one card at a time.
    <PageCards key={projectId} value={null}>
      {props.embedded ? (
        // Tall from the start, so that the host can scroll it to the top while it is still loading.
        <View style={{ gap: space.m, minHeight: height * 0.7 }}>
          <EmbeddedCard projectId={projectId} {...props} />
        </View>
      ) : (
        <ModalCard projectId={projectId} {...props} />
      )}
    </PageCards>
  );
}

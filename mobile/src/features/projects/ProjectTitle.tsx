import type { Project } from '@/api/projectsApi';
import { AppText, type AppTextProps } from '@/components/display/AppText';

/** The project's name, with a mark when it is archived. */
export function ProjectTitle({ project, ...text }: AppTextProps & { project: Project }) {
  return (
    <AppText {...text}>
      {project.name}
      {project.archivedAt ? <AppText tone="textMuted"> · Архив</AppText> : null}
    </AppText>
  );
}

import { AppText } from '@/components/display/AppText';

export const ProjectAccessNote = () => (
  <AppText kind="caption" tone="textSecondary">
    Доступ к разделу настраивается в матрице модулей для сотрудников (ключ «Проекты») — в
    приглашении и в блоке доступа на странице компании.
  </AppText>
);

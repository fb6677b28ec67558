import Copy from 'lucide-react-native/icons/copy';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash';
import { StyleSheet, View } from 'react-native';
import type { EmployeeProfile } from '@/api/peopleApi';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Avatar } from '@/components/display/Avatar';
import { Hint } from '@/components/display/Hint';
import { Pill } from '@/components/display/Pill';
import { Card } from '@/components/layout/Card';
import { employeeLabel } from '@/format/peopleUtils';
import { space } from '@/theme/scale';
import { askToConfirm } from '@/toast/systemAlert';
import { EmployeeStatusPill } from '../EmployeeStatusPill';
import type { PeopleDirectory } from '../usePeopleDirectory';

type CardMainTabProps = {
  s: PeopleDirectory;
  profile: EmployeeProfile;
  onEdit: () => void;
  onApplyCopy: () => void;
  onDelete: () => void;
};

export function CardMainTab({ s, profile, onEdit, onApplyCopy, onDelete }: CardMainTabProps) {
  const name = employeeLabel(profile);
  const documents = s.hrDocsByEmployee.get(String(profile.userId)) ?? [];
  const contacts = [profile.user?.email, profile.payload?.phone].filter(Boolean);
  const confirmDelete = () => askToConfirm('Удалить карточку?', '', 'Да', onDelete);
  return (
    <Card>
      <View style={styles.person}>
        <Avatar name={name} size={72} />
        <AppText kind="pageTitle" style={styles.center}>
          {name}
        </AppText>
        <AppText tone="textSecondary" style={styles.center}>
          {profile.position || 'Без должности'}
        </AppText>
        <View style={styles.pills}>
          <EmployeeStatusPill status={profile.status} />
          <Pill text={`Роль: ${profile.roleInCompany ?? ''}`} tone="accent" />
        </View>
        {contacts.map((contact) => (
          <AppText key={contact} selectable kind="second" tone="textSecondary">
            {contact}
          </AppText>
        ))}
        <Hint>Документов: {s.docsQ.data ? documents.length : '—'}</Hint>
      </View>
      <Button wide icon={Pencil} title="Редактировать" onPress={onEdit} />
      <ActionRow divided>
        <Button variant="quiet" icon={Copy} title="Применить копию" onPress={onApplyCopy} />
        <Button variant="quietDanger" icon={Trash} title="Удалить" onPress={confirmDelete} />
      </ActionRow>
    </Card>
  );
}

const styles = StyleSheet.create({
  person: { alignItems: 'center', gap: space.xs },
  center: { textAlign: 'center' },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s, marginVertical: space.s },
});

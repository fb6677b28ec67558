import Check from 'lucide-react-native/icons/check';
import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { AppModal } from '@/components/modals/AppModal';
import { space } from '@/theme/scale';
import type { CrmBoard } from '../state/useCrmBoard';

/** Stays open until the move has settled. */
export function MoveContactSheet({ s }: { s: CrmBoard }) {
  const { movePickerContact: contact, moveM } = s;
  if (!contact) return null;
  const title = `Этап для «${contact.name || 'контакт'}»`;
  const close = () => s.setMovePickerContact(null);
  return (
    <AppModal visible variant="dialog" label={title} onClose={close} style={styles.sheet}>
      <AppText kind="cardTitle" accessibilityRole="header">
        {title}
      </AppText>
      <ScrollView style={styles.list} contentContainerStyle={styles.stages}>
        {s.stages.map(({ id, name }) => (
          <Button
            key={id}
            wide
            variant="outline"
            title={name}
            icon={id === contact.stageId ? Check : undefined}
            busy={moveM.running.some(({ stageId }) => stageId === id)}
            disabled={moveM.isPending || id === contact.stageId}
            onPress={() => moveM.mutate({ contact, stageId: id })}
          />
        ))}
      </ScrollView>
      <Button wide variant="quiet" title="Отмена" onPress={close} />
    </AppModal>
  );
}

const styles = StyleSheet.create({
  sheet: { gap: space.m, padding: space.l },
  list: { flexGrow: 0, flexShrink: 1 },
  stages: { gap: space.s },
});

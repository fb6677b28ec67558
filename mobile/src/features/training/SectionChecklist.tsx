import { StyleSheet } from 'react-native';
import { CheckBox } from '@/components/controls/CheckBox';
import { CheckMark } from '@/components/controls/CheckMark';
import { AppText } from '@/components/display/AppText';
import { ListState } from '@/components/lists/ListState';
import { SectionRows } from '@/components/lists/SectionRows';
import { control, space } from '@/theme/scale';
import type { SectionAssignment } from './useSectionAssignment';

type SectionChecklistProps = { assignment: SectionAssignment; disabled?: boolean };

/** The company's sections with ticks. There is nothing to tick until the assignment has loaded. */
export function SectionChecklist({ assignment, disabled }: SectionChecklistProps) {
  const { sections, assignmentQ, sectionIds, toggle } = assignment;
  return (
    <ListState
      query={sections.query.data ? assignmentQ : sections.query}
      isEmpty={sections.items.length === 0}
      emptyText="Сначала создайте разделы в «Обучении»."
    >
      <SectionRows
        dense
        data={sections.items}
        renderRow={({ id, title }) => {
          const checked = sectionIds.includes(id);
          return (
            <CheckBox
              checked={checked}
              disabled={disabled}
              onPress={() => toggle(id)}
              style={styles.row}
            >
              <CheckMark checked={checked} />
              <AppText tone={disabled ? 'textMuted' : 'text'} style={styles.title}>
                {title}
              </AppText>
            </CheckBox>
          );
        }}
      />
    </ListState>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: control.normal, flexDirection: 'row', alignItems: 'center', gap: space.m },
  title: { flex: 1 },
});

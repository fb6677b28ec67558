import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { CheckMark } from '@/components/controls/CheckMark';
import { AppText } from '@/components/display/AppText';
import type { PickerOption } from '@/components/fields/TasksPickerModal';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { type Drafts, useDraft } from '@/lib/drafts';
import { control, radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import type { NewTaskFields } from './state/useTaskCreation';

type ExtraAssigneesProps = {
  newTask: Drafts<NewTaskFields>;
  people: PickerOption[];
  onToggle: (userId: string) => void;
  disabled: boolean;
};

const BATCH = 20;
const NEAR_END = 200;

/** Who else answers for the task. Large companies have long lists: more is drawn as it is scrolled. */
export function ExtraAssignees({ newTask, people, onToggle, disabled }: ExtraAssigneesProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const chosen = useDraft(newTask, 'createExtraAssigneeIds');
  const [drawn, setDrawn] = useState(BATCH);
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <AppText kind="second" style={styles.title}>
          Дополнительные исполнители
        </AppText>
        <AppText kind="caption" tone="textMuted">
          Отметьте сотрудников, которые тоже отвечают за выполнение. Основной исполнитель — в списке
          выше.
        </AppText>
      </View>
      <AppScrollView
        nestedScrollEnabled
        style={styles.list}
        scrollEventThrottle={100}
        onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
          const left = contentSize.height - contentOffset.y - layoutMeasurement.height;
          if (left < NEAR_END && drawn < people.length) setDrawn(drawn + BATCH);
        }}
      >
        {people.slice(0, drawn).map(({ id, label }) => {
          const isChosen = chosen.includes(id);
          return (
            <Pressable
              key={id}
              accessibilityRole="checkbox"
              aria-checked={isChosen}
              disabled={disabled}
              onPress={() => onToggle(id)}
              style={({ pressed }) => [styles.row, pressed && styles.pressed]}
            >
              <CheckMark checked={isChosen} />
              <AppText kind="second" numberOfLines={1} style={styles.name}>
                {label}
              </AppText>
            </Pressable>
          );
        })}
      </AppScrollView>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  box: {
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surfaceMuted,
    overflow: 'hidden',
  },
  head: { padding: space.m, gap: 2 },
  title: { fontWeight: '600' },
  list: { maxHeight: 160, borderTopWidth: 1, borderColor: colors.border },
  row: {
    minHeight: control.small,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.m,
  },
  pressed: { backgroundColor: colors.accentSofter },
  name: { flex: 1 },
}));

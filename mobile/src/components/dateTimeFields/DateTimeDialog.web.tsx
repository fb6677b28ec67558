import { type CSSProperties, useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { AppModal } from '@/components/modals/AppModal';
import { control, font, radius, space, type } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import type * as phone from './DateTimeDialog';
import {
  formatLocalHm,
  formatLocalYmd,
  parseHmToLocalDate,
  parseYmdToLocalDate,
} from './localDateTime';

const modes = {
  date: { title: 'Выбор даты', label: 'Новая дата', write: formatLocalYmd },
  time: { title: 'Выбор времени', label: 'Новое время', write: formatLocalHm },
};

/** A browser has inputs in place of the system's dialogs; this is a dialog around one. */
export const DateTimeDialog: typeof phone.DateTimeDialog = ({
  mode,
  value,
  minimumDate,
  maximumDate,
  onResult,
}) => {
  const { colors, isDark } = useAppTheme();
  const { title, label, write } = modes[mode];
  const [text, setText] = useState(() => write(value));
  const chosen = mode === 'date' ? parseYmdToLocalDate(text) : parseHmToLocalDate(text, value);
  const look: CSSProperties = {
    margin: `${space.l}px 0`,
    ...font,
    fontSize: type.text.fontSize,
    height: control.normal,
    boxSizing: 'border-box',
    padding: `0 ${space.m}px`,
    borderRadius: radius.field,
    border: `1px solid ${colors.border}`,
    background: colors.surfaceMuted,
    color: colors.text,
    colorScheme: isDark ? 'dark' : 'light',
  };
  return (
    <AppModal visible variant="dialog" label={title} onClose={() => onResult(null)}>
      <AppText kind="cardTitle" accessibilityRole="header">
        {title}
      </AppText>
      <input
        aria-label={label}
        type={mode}
        value={text}
        min={mode === 'date' && minimumDate ? formatLocalYmd(minimumDate) : undefined}
        max={mode === 'date' && maximumDate ? formatLocalYmd(maximumDate) : undefined}
        onChange={(event) => setText(event.target.value)}
        style={look}
      />
      <View style={{ flexDirection: 'row', justifyContent: 'flex-end', gap: space.s }}>
        <Button title="Отмена" variant="outline" small onPress={() => onResult(null)} />
        <Button title="Выбрать" small disabled={!chosen} onPress={() => onResult(chosen)} />
      </View>
    </AppModal>
  );
};

import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { type ReactNode, useEffect, useEffectEvent } from 'react';

export type DateBounds = { minimumDate?: Date; maximumDate?: Date };

type DateTimeDialogProps = DateBounds & {
  mode: 'date' | 'time';
  /** What the dialog opens on. */
  value: Date;
  /** Called once: with the choice, or with null when there was none. */
  onResult: (chosen: Date | null) => void;
};

/** The system's date or time dialog, open for as long as this is mounted. */
export function DateTimeDialog({ mode, onResult, ...options }: DateTimeDialogProps): ReactNode {
  const finish = useEffectEvent(onResult);
  const open = useEffectEvent((onClosed: (chosen: Date | null) => void) =>
    DateTimePickerAndroid.open({
      ...options,
      mode,
      is24Hour: true,
      onValueChange: (_event, chosen) => onClosed(chosen),
      onDismiss: () => onClosed(null),
      onError: () => onClosed(null),
    }),
  );
  useEffect(() => {
    let waiting = true;
    open((chosen) => {
      if (waiting) finish(chosen);
      waiting = false;
    });
    return () => {
      if (waiting) void DateTimePickerAndroid.dismiss(mode);
      waiting = false;
    };
  }, [mode]);
  return null;
}

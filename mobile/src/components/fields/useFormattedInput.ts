import { useEffect, useState } from 'react';
import type { TextInputChangeEvent } from 'react-native';

/** Where the caret was when the text changed: the event has it on the phone, its input in a browser. */
type Typed = { selection?: { end: number }; target?: { selectionEnd?: number } };

/** Digits typed into the middle of a grouped amount stay together: the caret keeps what is behind it. */
export function caretIn(formatted: string, typed: string, caret: number) {
  let behind = typed.slice(caret).replace(/\D/g, '').length;
  let at = formatted.length;
  while (behind > 0 && at > 0) {
    at -= 1;
    if (/\d/.test(formatted[at] ?? '')) behind -= 1;
  }
  return at;
}

/** For a field whose text is rewritten at each keystroke, which would leave the caret anywhere. */
export function useFormattedInput(format: ((text: string) => string) | undefined) {
  const [selection, select] = useState<{ start: number; end: number }>();
  useEffect(() => {
    // Set once: the user may move it from there.
    if (selection) select(undefined);
  }, [selection]);
  if (!format) return undefined;
  return {
    selection,
    onChange: ({ nativeEvent }: TextInputChangeEvent) => {
      const { text } = nativeEvent;
      const { selection: chosen, target } = nativeEvent as unknown as Typed;
      const caret = chosen?.end ?? target?.selectionEnd;
      const formatted = format(text);
      if (caret === undefined || formatted === text) return;
      const at = caretIn(formatted, text, caret);
      select({ start: at, end: at });
    },
  };
}

import { useEffect, useState } from 'react';
import type { TextInputChangeEvent } from 'react-native';

/** Where the caret was when the text changed: the event has it on the phone, its input in a browser. */
type Typed = { selection?: { end: number }; target?: { selectionEnd?: number } };

const withoutGroups = (text: string) => text.replace(/[^\d.,]/g, '').replace('.', ',');

/** The caret stays behind the digit or comma that it was behind, also when a group begins there. */
export function caretIn(formatted: string, typed: string, caret: number) {
  const shown = withoutGroups(formatted);
  // Zeros come and go at the start, and what is too long is cut off at the end.
  const zeros = withoutGroups(typed).indexOf(shown);
  let ahead = withoutGroups(typed.slice(0, caret)).length - zeros;
  // The next digit replaces a lone zero.
  if (/^0(,|$)/.test(shown)) ahead = Math.max(ahead, 1);
  let at = formatted.search(/\d|$/);
  for (; ahead > 0 && at < formatted.length; at += 1) {
    if (/[\d,]/.test(formatted[at] ?? '')) ahead -= 1;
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
      if (caret === undefined) return;
      const at = caretIn(formatted, text, caret);
      // On a busy phone two changes may arrive together, and the first one's place is over then.
      select(formatted === text ? undefined : { start: at, end: at });
    },
  };
}

/** The parts that are there, in one line: "Иванов · 12.05.2026". */
export const dotted = (...parts: (string | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');

import { AppText } from '@/components/display/AppText';

type LinesProps = { title?: string; lines: (string | false | null | undefined)[] };

/** A bold line with smaller ones under it; empty lines are left out. */
export function Lines({ title, lines }: LinesProps) {
  const text = lines.filter(Boolean).join('\n');
  return (
    <>
      {title ? <AppText kind="strong">{title}</AppText> : null}
      {text !== '' && (
        <AppText kind="second" tone="textSecondary">
          {text}
        </AppText>
      )}
    </>
  );
}

type ChatTextSegment = { type: 'text' | 'link'; value: string };

const URL_PATTERN = /https?:\/\/[^\s<>"']+/gi;
const ENDS_THE_SENTENCE = /[.,);\]}>]+$/;

function normalizeUrl(text: string): string | null {
  try {
    return new URL(text).href;
  } catch {
    return null;
  }
}

/** Splits a text into plain and link segments; a link's value is its normalised URL. */
export function linkifyChatText(text: string | null | undefined): ChatTextSegment[] {
  if (!text) return [];
  const segments: ChatTextSegment[] = [];
  const add = (type: ChatTextSegment['type'], value: string) => {
    if (value !== '') segments.push({ type, value });
  };
  let end = 0;
  for (const { 0: run, index } of text.matchAll(URL_PATTERN)) {
    add('text', text.slice(end, index));
    end = index + run.length;
    const url = run.replace(ENDS_THE_SENTENCE, '');
    const link = normalizeUrl(url);
    if (link) {
      add('link', link);
      add('text', run.slice(url.length));
    } else {
      add('text', run);
    }
  }
  add('text', text.slice(end));
  return segments;
}

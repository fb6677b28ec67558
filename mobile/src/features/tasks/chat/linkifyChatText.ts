type ChatTextSegment = { type: 'text' | 'link'; value: string };

const ADDRESS = /https?:\/\/[^\s<>"']+/gi;
const ENDS_THE_SENTENCE = /[.,);\]}>]+$/;

function webAddress(text: string): string | null {
  try {
    return new URL(text).href;
  } catch {
    return null;
  }
}

/** The text in pieces; a link's value is the address as browsers write it. */
export function linkifyChatText(text: string | null | undefined): ChatTextSegment[] {
  if (!text) return [];
  const segments: ChatTextSegment[] = [];
  const add = (type: ChatTextSegment['type'], value: string) => {
    if (value !== '') segments.push({ type, value });
  };
  let end = 0;
  for (const { 0: run, index } of text.matchAll(ADDRESS)) {
    add('text', text.slice(end, index));
    end = index + run.length;
    const address = run.replace(ENDS_THE_SENTENCE, '');
    const link = webAddress(address);
    if (link) {
      add('link', link);
      add('text', run.slice(address.length));
    } else {
      add('text', run);
    }
  }
  add('text', text.slice(end));
  return segments;
}

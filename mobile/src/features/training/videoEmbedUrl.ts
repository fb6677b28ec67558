// Parsed by hand: the phone's `URL` accepts nearly any text.
const WEB_URL =
  /^https?:\/\/(?:[^/?#\s]*@)?([^/?#:\s]+)(?::\d+)?(\/[^?#]*)?(?:\?([^#]*))?(?:#.*)?$/i;

export const isWebUrl = (link: string) => WEB_URL.test(link.trim());

const youtubePlayer = (id: string | null) => (id ? `https://www.youtube.com/embed/${id}` : null);

/** The URL of the player for a video link, or null where there is nothing to embed. */
export function videoEmbedUrl(link: string): string | null {
  const [, givenHost, path = '', search = ''] = WEB_URL.exec(link.trim()) ?? [];
  if (!givenHost) return null;
  const host = givenHost.toLowerCase();
  if (host === 'youtu.be') return youtubePlayer(path.slice(1));
  if (host.includes('youtube.com')) return youtubePlayer(new URLSearchParams(search).get('v'));
  if (host.includes('rutube.ru')) {
    const id = /\/video\/([\da-f]+)/i.exec(path)?.[1];
    return id ? `https://rutube.ru/play/embed/${id}` : null;
  }
  return link;
}

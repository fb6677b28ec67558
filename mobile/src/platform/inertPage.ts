import { openExternalLink } from './externalLink';

// Outside HTML that is only there to be read. Nothing in it acts, except a link that is tapped.

const POLICY =
  "script-src 'none'; object-src 'none'; frame-src 'none'; form-action 'none'; base-uri 'none'";

const POLICY_TAG = `<meta http-equiv="Content-Security-Policy" content="${POLICY}">`;

/** Without "allow-scripts" and "allow-forms" the engine also refuses refreshes and submissions. */
export const INERT_SANDBOX = 'allow-popups allow-popups-to-escape-sandbox';

/** Targets that would load a link in the frame itself, as an empty one does, or nowhere. */
const OWN_TARGET = /\starget\s*=\s*(?:(["'])(?:_(?:self|top|parent))?\1|_(?:self|top|parent)\b)/gi;

/** The content of a frame with `INERT_SANDBOX`. Each of its links opens a new window. */
export const inertFrameContent = (html: string) =>
  `${POLICY_TAG}<base target="_blank">${html.replace(OWN_TARGET, '')}`;

const asAttribute = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;');

/**
 * A page for the phone's web view. Android tells the app neither of a posted form nor whether a
 * navigation came from a tap, so the HTML goes into a sandboxed frame, where the engine decides.
 */
export const inertPage = (html: string) =>
  '<!DOCTYPE html><meta charset="utf-8">' +
  '<meta name="viewport" content="width=device-width, initial-scale=1">' +
  '<style>html,body,iframe{display:block;width:100%;height:100%;margin:0;border:0}</style>' +
  `<iframe sandbox="${INERT_SANDBOX}" srcdoc="${asAttribute(inertFrameContent(html))}"></iframe>`;

/** The web view never leaves its page. A web, mail or phone link is handed to the system. */
export function guardNavigation({ url }: { url: string }) {
  if (url === 'about:blank' || url === 'about:srcdoc') return true;
  void openExternalLink(url);
  return false;
}

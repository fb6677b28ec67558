// An unclosed tag matches up to the end and is put back. Searching again from each later one would
// let a crafted e-mail freeze the app.
const SCRIPT = /<script\b[\s\S]*?(<\/script>|$)/gi;
const EVENT_HANDLER = /\son\w+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/gi;
const INLINE_STYLE = /\sstyle\s*=\s*(?:"([^"]*)"|'([^']*)')/gi;

function wrappingStyle(_attribute: string, doubleQuoted?: string, singleQuoted?: string) {
  const style = (doubleQuoted ?? singleQuoted ?? '')
    .replace(/white-space\s*:\s*pre(?!-wrap)\s*;?/gi, 'white-space:pre-wrap;')
    .replace(/white-space\s*:\s*nowrap\s*;?/gi, '')
    .replace(/;\s*;/g, ';')
    .trim()
    .replace(/^;|;$/g, '');
  return style ? ` style="${style.replace(/"/g, '&quot;')}"` : '';
}

/**
 * Drops the obvious active content and lets lines wrap. It works on raw text and can be evaded:
 * what protects the app is the `WebFrame` in which the result is shown.
 */
export const sanitizeMailHtml = (html: unknown) =>
  String(html ?? '')
    .replace(SCRIPT, (text, closing) => (closing ? '' : text))
    .replace(EVENT_HANDLER, '')
    .replace(/javascript:/gi, '')
    .replace(INLINE_STYLE, wrappingStyle)
    .replace(/\snowrap\b/gi, '');

const BREAK_ANYWHERE = 'overflow-wrap:anywhere!important;word-break:break-word!important';

// "body pre" and "body code" are more specific than "body *", so they win over it.
const STYLE_SHEET = `
html,body{margin:0;padding:8px;max-width:100%;overflow-x:hidden;overflow-wrap:anywhere;word-break:break-word;white-space:normal!important;font-family:-apple-system,BlinkMacSystemFont,sans-serif;font-size:13px;line-height:1.45}
body *{max-width:100%!important;box-sizing:border-box;${BREAK_ANYWHERE};white-space:normal!important}
body pre,body code{white-space:pre-wrap!important;${BREAK_ANYWHERE}}
img{height:auto!important}
table{display:block;max-width:100%!important;overflow-x:auto}
td,th{${BREAK_ANYWHERE}}`;

/** A whole document in which the e-mail fits the width of a phone. */
export const mailHtmlDocumentForWebView = (html: unknown) =>
  '<!DOCTYPE html><html><head><meta charset="utf-8">' +
  '<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1">' +
  `<style>${STYLE_SHEET}</style></head><body>${sanitizeMailHtml(html)}</body></html>`;

const PART_LENGTH = 500_000;

/**
 * Runs a script in a web view. A long one (a PDF makes up to 20 MB) is sent in parts and joined in
 * the page, because each string is copied several times on its way through the native layers.
 */
export function injectInParts(script: string, inject: (script: string) => void) {
  if (script.length <= PART_LENGTH) return inject(script);
  inject('window.scriptParts = []; true;');
  for (let start = 0; start < script.length; start += PART_LENGTH) {
    inject(`scriptParts.push(${JSON.stringify(script.slice(start, start + PART_LENGTH))}); true;`);
  }
  // A script element, because a page's security policy may forbid `eval`.
  inject(`document.head.append(Object.assign(document.createElement('script'), {
    textContent: scriptParts.splice(0).join(''),
  })); true;`);
}

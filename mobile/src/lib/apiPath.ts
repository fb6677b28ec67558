/**
 * Ids also come from links and pushes. However it is encoded, a component of dots makes the HTTP
 * client climb to another request; encoded twice it is an id that the backend doesn't know.
 */
const component = (value: string | number) =>
  encodeURIComponent(value).replace(/^\.\.?$/, (dots) => '%252E'.repeat(dots.length));

/** Joins a request path and encodes each parameter as one path component. */
export const path = (parts: TemplateStringsArray, ...values: (string | number)[]) =>
  parts.reduce((all, part, i) => all + component(values[i - 1] ?? '') + part);

/**
 * What `URLSearchParams` does with a value. The phone's is written in JavaScript and slow enough to
 * be noticed at the start, which sends a dozen requests.
 */
const formEncoded = (value: string) =>
  encodeURIComponent(value.replace(/[\uD800-\uDFFF]/gu, '\uFFFD'))
    .replace(/%20/g, '+')
    .replace(/[!'()~]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

/**
 * The named values as a form-encoded query, in the order of the names. What is not set (absent,
 * null or an empty text) is left out; zero and false are values.
 */
export function query<T extends object>(values: T, ...names: (keyof T & string)[]): string {
  const isSet = (value: unknown) => value !== undefined && value !== null && value !== '';
  return names
    .filter((name) => isSet(values[name]))
    .map((name) => `${name}=${formEncoded(String(values[name]))}`)
    .join('&');
}

export const withQuery = (requestPath: string, search: string) =>
  search ? `${requestPath}?${search}` : requestPath;

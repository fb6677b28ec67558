import type { Untyped, View } from './views.ts';

export type Frame = { x: number; y: number; width: number; height: number };
export type HttpResponse = { status: number; headers: [string, string][]; body: Buffer };

/** What the faked native modules need of the phone that runs them. */
export type Device = {
  /** The bundle's global object. */
  realm: Untyped;
  apiBaseUrl: string;
  storage: Map<string, string>;
  files: Map<string, Buffer>;
  http(url: string, init: RequestInit): Promise<HttpResponse>;
  emit(name: string, event: unknown): void;
  screenFrameOf(view: View): Frame;
  onFault(text: string): void;
};

/** A native module whose other methods do nothing and whose other classes are empty. */
export const lenient = (known: object = {}) =>
  new Proxy(known as Untyped, {
    get(own, key) {
      if (key in own || typeof key !== 'string' || /^(then$|_)/.test(key)) return own[key];
      if (/^[A-Z][a-z]/.test(key)) return class {};
      return () => (key.endsWith('Async') ? Promise.resolve() : undefined);
    },
  });

/** A registry that has every module but the absent ones. */
export const registry = (make: (name: string) => object, absent: RegExp) =>
  new Proxy({} as Record<string, object>, {
    get(made, name) {
      if (typeof name !== 'string' || absent.test(name)) return undefined;
      made[name] ??= lenient(make(name));
      return made[name];
    },
  });

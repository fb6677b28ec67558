import type * as phone from './secureStorage';

// A browser has no keystore. The browser build is for development, where plain storage will do.
export const secureGet: typeof phone.secureGet = async (key) => localStorage.getItem(key);
export const secureSet: typeof phone.secureSet = async (key, value) =>
  localStorage.setItem(key, value);
export const secureDelete: typeof phone.secureDelete = async (key) => localStorage.removeItem(key);

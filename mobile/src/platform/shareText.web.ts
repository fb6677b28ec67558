import type * as phone from './shareText';

/** In a browser the text goes to the downloads, as shared files do. */
export const shareText: typeof phone.shareText = async (message) => {
  const link = document.createElement('a');
  link.href = `data:text/plain;charset=utf-8,${encodeURIComponent(message)}`;
  link.download = 'text.txt';
  link.click();
};

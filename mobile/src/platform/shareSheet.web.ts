import { cachedFileName } from './localFiles.web';
import type * as phone from './shareSheet';

export const canShareFiles: typeof phone.canShareFiles = async () => true;

/** In a browser the file goes to the downloads. */
export const openShareSheet: typeof phone.openShareSheet = async (location, { dialogTitle }) => {
  const link = document.createElement('a');
  link.href = location;
  link.download = cachedFileName(location) ?? dialogTitle ?? '';
  link.click();
};

import type * as phone from './formFile';

export const formFile: typeof phone.formFile = async ({ uri, name, type }) => {
  const content = await (await fetch(uri)).blob();
  return new File([content], name, { type });
};

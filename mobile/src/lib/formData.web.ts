import type * as phone from './formData';

export const toFormData: typeof phone.toFormData = async ({ fields }) => {
  const data = new FormData();
  for (const { name, value } of fields) {
    if (typeof value === 'string') {
      data.append(name, value);
    } else {
      const content = await (await fetch(value.uri)).blob();
      data.append(name, new File([content], value.name, { type: value.type }));
    }
  }
  return data;
};

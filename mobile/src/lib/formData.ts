import type { MultipartForm } from './multipart';

/** As browsers do: UTF-8 stays, and only what could end the header is escaped. */
const quote = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`;

function nativeParts({ fields }: MultipartForm) {
  return fields.map(({ name: fieldName, value }) => {
    const disposition = `form-data; name=${quote(fieldName)}`;
    if (typeof value === 'string') {
      return { string: value, fieldName, headers: { 'content-disposition': disposition } };
    }
    const headers = {
      'content-disposition': `${disposition}; filename=${quote(value.name.replace(/[\\/]/g, '_'))}`,
      'content-type': value.type,
    };
    return { ...value, fieldName, headers };
  });
}

/**
 * React Native sends what `getParts` returns and streams each file from its `uri`. Its own version
 * percent-encodes file names, and the backend would store them that way.
 */
export const toFormData = async (form: MultipartForm): Promise<FormData> =>
  Object.assign(new FormData(), { getParts: () => nativeParts(form) });

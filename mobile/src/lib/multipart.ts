/** A file on the device, as it travels in a multipart form. */
type FilePart = { uri: string; name: string; type: string };

/** A file as users pick or record it; its type may be unknown. */
export type PickedFile = { uri: string; name: string; type?: string | null };

type MultipartField = { name: string; value: string | FilePart };

/**
 * The fields of a multipart upload in their order. It becomes the platform's own form only when it
 * is sent, because a browser has to read the file first and a phone must not.
 */
export class MultipartForm {
  readonly fields: MultipartField[] = [];

  append(name: string, value: string | FilePart): this {
    this.fields.push({ name, value });
    return this;
  }
}

const DEFAULT_FILE_TYPE = 'application/octet-stream';

/** One local file as a form part, under the type that the backend expects for unknown files. */
export const filePart = (uri: string, name?: string | null, type?: string | null): FilePart => ({
  uri,
  name: name || 'file',
  type: type || DEFAULT_FILE_TYPE,
});

/** A form that begins with the files, all under one field name. */
export const formOfFiles = (field: string, ...files: PickedFile[]) =>
  files.reduce(
    (form, { uri, name, type }) => form.append(field, filePart(uri, name, type)),
    new MultipartForm(),
  );

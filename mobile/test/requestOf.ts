import { MultipartForm } from '@/lib/multipart';
import { fakeBackend } from './fakeBackend';

/** What an API function sends: method and path, then the body. A form shows as its fields. */
export async function requestOf(send: () => Promise<unknown>) {
  const calls = fakeBackend(() => ({ body: {} }));
  await send();
  return calls.map(({ method, path, body }) => [
    `${method} ${path}`,
    body instanceof MultipartForm ? body.fields.map(({ name, value }) => [name, value]) : body,
  ])[0];
}

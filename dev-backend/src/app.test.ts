import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createApp } from './app';
import { areas } from './areas';
import { apiType, resource } from './core/resource';
import { Collection } from './core/store';
import { signUp } from './testing';

type Note = { title: string; payload: object };

test('an area can send plain-text errors and replace payloads', async () => {
  const notes = resource(
    new Collection<Note>(),
    apiType<Note>(),
  )({
    path: '/samples',
    module: null,
    entityType: null,
    listShape: 'list',
    required: { title: 'Укажите заголовок.' },
    replacePayload: true,
  });
  areas.push({ routes: [notes], plainTextErrors: true });
  const app = createApp();
  const headers = { Authorization: `Bearer ${(await signUp()).accessToken}` };
  const send = (method: string, path: string, body: object) =>
    app.request(`/api${path}`, { method, headers, body: JSON.stringify(body) });

  const refused = await send('POST', '/samples', {});
  assert.deepEqual([refused.status, await refused.text()], [400, 'Укажите заголовок.']);

  const { id } = await (
    await send('POST', '/samples', { title: 'Окна', payload: { a: 1 } })
  ).json();
  const saved = await (await send('PATCH', `/samples/${id}`, { payload: { b: 2 } })).json();
  assert.deepEqual(saved.payload, { b: 2 });
});

import { requestOf } from '@test/requestOf';
import {
  bulkDeleteAiTasks,
  bulkReassignProjectTasks,
  createMessage,
  getTasksSummary,
  listMessages,
  listTasks,
  uploadMessageFile,
  uploadMessageFiles,
  uploadVoiceMessage,
} from './tasksApi';

const photo = { uri: 'file:///tmp/1.jpg', name: '1.jpg', type: 'image/jpeg' };
const voice = { uri: 'file:///tmp/v.m4a', name: 'v.m4a', type: 'audio/mp4' };
const flags = (on: boolean) => ({ noProject: on, unreadOnly: on, mine: on });
const outOfProjects = { taskIds: ['t1'], targetProjectId: null };

test.each([
  ['GET /tasks', () => listTasks(), undefined],
  [
    'GET /tasks?limit=30&offset=0',
    () => listTasks({ ...flags(false), offset: 0, limit: 30 }),
    undefined,
  ],
  [
    'GET /tasks?status=new&mine=true&projectId=p1&noProject=true&unreadOnly=1',
    () => listTasks({ ...flags(true), projectId: 'p1', status: 'new' }),
    undefined,
  ],
  [
    'GET /tasks/summary?mine=true',
    () => getTasksSummary({ mine: true, noProject: false }),
    undefined,
  ],
  [
    'GET /tasks/t1/messages?limit=1',
    () => listMessages('t1', { tail: false, limit: 1 }),
    undefined,
  ],
  [
    'GET /tasks/t1/messages?limit=200&tail=true',
    () => listMessages('t1', { tail: true, limit: 200 }),
    undefined,
  ],
  ['POST /tasks/t1/messages', () => createMessage('t1', 'Да'), { body: 'Да' }],
  ['POST /tasks/bulk-delete-ai', () => bulkDeleteAiTasks(), undefined],
  [
    'POST /tasks/bulk-reassign-project',
    () => bulkReassignProjectTasks(outOfProjects),
    outOfProjects,
  ],
  ['POST /tasks/t1/messages/file', () => uploadMessageFile('t1', photo), [['file', photo]]],
  [
    'POST /tasks/t1/messages/file?kind=voice',
    () => uploadVoiceMessage('t1', voice, 1234.5),
    [
      ['file', voice],
      ['durationMs', '1235'],
    ],
  ],
  [
    'POST /tasks/t1/messages/files',
    () => uploadMessageFiles('t1', [photo, voice]),
    [
      ['files', photo],
      ['files', voice],
    ],
  ],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});

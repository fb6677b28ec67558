import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import type { ModuleAccessMap } from '@/access/moduleAccess';
import { ModuleAccessEditorMobile } from './ModuleAccessEditorMobile';

const BOTH = { read: true, write: true };
const READ = { read: true, write: false };
const NONE = { read: false, write: false };

function show(value: ModuleAccessMap, readOnlyWrites = false) {
  const onChange = jest.fn<void, [ModuleAccessMap]>();
  renderInApp(
    <ModuleAccessEditorMobile value={value} onChange={onChange} readOnlyWrites={readOnlyWrites} />,
  );
  return onChange;
}

test.each([
  ['запись', true, undefined, BOTH],
  ['запись', false, BOTH, READ],
  ['чтение', false, BOTH, NONE],
  ['чтение', true, NONE, READ],
])('%s turned to %s makes %j into %j', (right, on, before, after) => {
  const value = { crm: READ, ...(before ? { tasks: before } : {}) };
  const onChange = show(value);
  fireEvent(screen.getByLabelText(`Задачи: ${right}`), 'valueChange', on);
  expect(onChange).toHaveBeenCalledWith({ crm: READ, tasks: after });
  expect(value.tasks).toBe(before);
});

test('who may never write gets everything to read', () => {
  const onChange = show({ ai_chat: BOTH }, true);
  fireEvent.press(screen.getByText('Включить всё'));
  const map = onChange.mock.calls[0]?.[0] ?? {};
  expect(Object.values(map)).toEqual(Array(23).fill(READ));
  expect(map).not.toHaveProperty('ai_chat');
});

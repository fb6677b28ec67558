import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';
import { refresh } from '@/lib/queryClient';
import { deviceRemove } from '@/platform/deviceStorage';
import { useAdvisorUiStore } from '@/stores/advisorUiStore';
import { TasksScreen } from './TasksScreen';
import { taskKeys } from './taskKeys';

const Stack = createNativeStackNavigator();
const Dashboard = () => <Text>Дашборд</Text>;

type Setting = {
  params?: object;
  usageMode?: string;
  role?: string;
  moduleAccess?: object | null;
  tasks?: object[];
  total?: number;
  messages?: object[];
};

async function openScreen({ params, usageMode, ...setting }: Setting = {}) {
  const { role = 'owner', moduleAccess = null, tasks = [], total = tasks.length } = setting;
  const { messages = [] } = setting;
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: {
          user: { id: 'me' },
          currentCompanyId: 'c',
          companies: [{ id: 'c', name: 'C', roleInCompany: role, moduleAccess }],
          companySettings: { usageMode },
        },
      };
    }
    if (path.startsWith('/tasks?')) return { body: { items: tasks, total } };
    if (path === '/tasks/far') return { body: { id: 'far', title: 'Далёкая', status: 'new' } };
    if (path === '/tasks/none') return { status: 404, body: { message: 'Задача не найдена.' } };
    return { body: { items: path.includes('/messages?') ? messages : [] } };
  });
  renderInApp(
    <Stack.Navigator>
      <Stack.Screen name="tasks" component={TasksScreen} initialParams={params} />
      <Stack.Screen name="dashboard" component={Dashboard} />
    </Stack.Navigator>,
  );
  await act(async () => {});
  return calls;
}

beforeEach(() => deviceRemove('cs:tasks-list'));

test('a link opens a task that is on no page, and lists the tasks of its project', async () => {
  const calls = await openScreen({ params: { highlightTaskId: ' far ', filterProjectId: 'p' } });
  expect(await screen.findAllByText('Далёкая')).not.toHaveLength(0);
  expect(screen.getByRole('tab', { name: 'Чат' })).toBeSelected();
  expect(calls.some(({ path }) => path.startsWith('/tasks?projectId=p&'))).toBe(true);
  const context = { selectedEntityId: 'far', selectedEntityType: 'task' };
  expect(useAdvisorUiStore.getState()).toMatchObject(context);
  fireEvent.press(screen.getByRole('button', { name: 'Назад' }));
  // The assistant must not take a question for one about the closed task.
  const nothing = { selectedEntityId: null, selectedEntityType: null };
  await waitFor(() => expect(useAdvisorUiStore.getState()).toMatchObject(nothing));
});

test('a message that was not sent is asked about before the task closes', async () => {
  const calls = await openScreen({ params: { highlightTaskId: 'far' }, role: 'employee' });
  const closings = () => calls.filter(({ method }) => method === 'PATCH').map(({ body }) => body);
  fireEvent.changeText(await screen.findByLabelText('Сообщение…'), 'Ключ у Олега');
  fireEvent.press(screen.getByText('Карточка'));
  fireEvent.press(await screen.findByText('Готово'));
  fireEvent.press(await screen.findByText('Отмена'));
  await act(async () => {});
  expect(closings()).toEqual([]);
  fireEvent.press(screen.getByText('Готово'));
  fireEvent.press(await screen.findByText('Завершить'));
  await waitFor(() => expect(closings()).toEqual([{ status: 'done' }]));
});

test('a link to a task that is gone says so', async () => {
  await openScreen({ params: { highlightTaskId: 'none' } });
  expect(await screen.findByText('Задача не найдена.', {}, { timeout: 3000 })).toBeOnTheScreen();
});

test('in the money-only mode the dashboard opens instead', async () => {
  await openScreen({ usageMode: 'money_only' });
  expect(await screen.findByText('Экран недоступен')).toBeOnTheScreen();
  expect(screen.getByText('Дашборд')).toBeOnTheScreen();
  expect(screen.queryByText('Список задач')).toBeNull();
});

test('without the right to read there is nothing but a line that says so', async () => {
  const noTasks = { tasks: { read: false, write: false } };
  const calls = await openScreen({ role: 'employee', moduleAccess: noTasks });
  expect(await screen.findByText('Нет доступа к разделу «Задачи».')).toBeOnTheScreen();
  expect(calls.filter(({ path }) => path.startsWith('/tasks'))).toEqual([]);
});

test.each([
  [30, '1 из 30 · стр. 1/1', false],
  [31, '1 из 31 · стр. 1/2', true],
])('%i tasks make "%s"', async (total, counter, hasPager) => {
  const task = { id: 'a', title: 'Смета', status: 'new', priority: 'low', updatedAt: '2026-05-10' };
  await openScreen({ tasks: [task], total });
  fireEvent.press(await screen.findByText('Список задач'));
  expect(await screen.findByText(counter)).toBeOnTheScreen();
  expect(screen.queryByText('Следующая') !== null).toBe(hasPager);
  // The row's last message.
  expect(await screen.findByText('Нет сообщений')).toBeOnTheScreen();
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
});

test('a row with an unread mark shows the message that the mark is about', async () => {
  const task = { id: 'a', title: 'Котёл', status: 'new' };
  const [tasks, messages] = [[task], [] as object[]];
  await openScreen({ tasks, messages });
  fireEvent.press(await screen.findByText('Список задач'));
  await screen.findByText('Нет сообщений');
  messages.push({ id: 'm', body: 'Привезли не тот' });
  tasks[0] = Object.assign({ hasUnreadMessages: true }, task);
  await act(() => refresh(taskKeys.all));
  expect(await screen.findByText('Привезли не тот')).toBeOnTheScreen();
});

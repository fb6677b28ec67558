import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { LoginHistoryScreen } from './LoginHistoryScreen';

function openAs(roleInCompany: string) {
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile')
      return { body: { currentCompanyId: 'c', companies: [{ id: 'c', roleInCompany }] } };
    const offset = /offset=(\d+)/.exec(path)?.[1];
    if (!offset) return { body: [] };
    const items = Array.from({ length: 50 }, (_, n) => ({
      id: `${n}`,
      userName: `№ ${Number(offset) + n}`,
    }));
    return { body: { items, total: 120 } };
  });
  renderInApp(<LoginHistoryScreen embedded />);
  return calls;
}

test('the last page holds the last fifty records', async () => {
  openAs('admin');
  await screen.findByText('№ 0');
  for (const [button, first] of [
    ['Вперёд', 50],
    ['Вперёд', 70],
    ['Назад', 20],
    ['Сбросить фильтры', 0],
  ] as const) {
    fireEvent.press(screen.getByText(button));
    await screen.findByText(`№ ${first}`);
    expect(screen.queryByText(`№ ${first - 1}`)).toBeNull();
  }
});

test('a manager sees no history and requests none', async () => {
  const calls = openAs('manager');
  await screen.findByText('Раздел доступен владельцу и администратору компании.');
  expect(calls.map(({ path }) => path)).toEqual(['/auth/profile']);
});

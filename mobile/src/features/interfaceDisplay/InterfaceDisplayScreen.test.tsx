import { fakeBackend } from '@test/fakeBackend';
import { flip, press } from '@test/gestures';
import { renderInApp } from '@test/render';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { InterfaceDisplayScreen } from './InterfaceDisplayScreen';

/** The screen of an owner, with what they have hidden before. */
async function open(hidden: object) {
  const saved: unknown[] = [];
  let uiDisplayPreferences = { hiddenNavKeys: [], hiddenBlocks: {}, ...hidden };
  fakeBackend(({ method, path, body }) => {
    if (method === 'PATCH') {
      saved.push(body);
      return {};
    }
    if (path === '/ui-display-preferences') return { body: uiDisplayPreferences };
    const companies = [{ id: 'c', name: 'Север', roleInCompany: 'owner' }];
    return {
      body: { user: { id: 'u' }, currentCompanyId: 'c', companies, uiDisplayPreferences },
    };
  });
  renderInApp(<InterfaceDisplayScreen />);
  await screen.findByText(/^Меню приложения/);
  return {
    changeElsewhere: (change: object) => {
      uiDisplayPreferences = { ...uiDisplayPreferences, ...change };
    },
    save: async () => {
      fireEvent.press(screen.getByText('Сохранить'));
      await waitFor(() => expect(saved).toHaveLength(1));
      return saved[0];
    },
  };
}

const shownOfTotal = () =>
  String(screen.getByText(/^Меню приложения/).props.children)
    .split(' — ')[1]
    ?.split(' из ')
    .map(Number);

test('hides entries of the menu, and keeps what else is hidden', async () => {
  const { save, changeElsewhere } = await open({
    hiddenNavKeys: ['unknown', 'inventory'],
    hiddenBlocks: { money: ['items'] },
  });
  changeElsewhere({ hiddenNavKeys: ['unknown', 'inventory', 'tasks'] });
  const [, total = 0] = shownOfTotal() ?? [];
  flip('Сделки', false);
  flip('Склад', true);
  expect(shownOfTotal()).toEqual([total - 1, total]);
  expect(screen.getByLabelText('Кассы').props).toMatchObject({ value: false, disabled: true });
  expect(await save()).toEqual({
    hiddenNavKeys: ['deals', 'tasks', 'unknown'],
    hiddenBlocks: { money: ['items'] },
  });
});

test('leaves the first entry alone, or hides nothing at all', async () => {
  const { save } = await open({
    hiddenNavKeys: ['dashboard'],
    hiddenBlocks: { money: ['items'] },
  });
  press('Скрыть лишнее');
  const [shown, total = 0] = shownOfTotal() ?? [];
  expect(shown).toBe(1);
  expect(screen.getByLabelText('Дашборд').props.value).toBe(true);
  const { hiddenNavKeys } = (await save()) as { hiddenNavKeys: string[] };
  expect(hiddenNavKeys).toHaveLength(total - 1);
  press('Сбросить всё');
  expect(shownOfTotal()).toEqual([total, total]);
});

test('hides blocks of a page; a page that shows all of them is not stored', async () => {
  const { save } = await open({ hiddenBlocks: { tasks: ['create'], money: 'broken' } });
  press(/^Меню приложения/);
  press('Задачи');
  flip('Постановка задач', true);
  expect(await save()).toEqual({ hiddenNavKeys: [], hiddenBlocks: {} });
});

import { held } from '@test/held';
import { act, renderHook } from '@testing-library/react-native';
import { NoResponseError } from '@/lib/http';
import { resetSessionStores } from '@/session/sessionStore';
import { useOverwriteGuard } from './useOverwriteGuard';
import { useRecordForm } from './useRecordForm';

type Texts = { text: string; title: string };

const REFUSALS = { text: 'текст', title: 'название' };
const REFUSED = 'Кто-то уже изменил текст: «by a colleague»';

function openCard(data: Texts, id = 'a') {
  const { result, rerender } = renderHook(
    (card: { id: string; data: Texts; dataUpdatedAt: number }) =>
      useRecordForm({
        record: ['task', card.id],
        query: card,
        toFields: (task: Texts) => task,
        empty: { text: '', title: '' },
        refusals: REFUSALS,
      }),
    { initialProps: { id, data, dataUpdatedAt: 1 } },
  );
  return {
    show: (shown: Texts, of = id) =>
      rerender({ id: of, data: shown, dataUpdatedAt: Date.now() + 1000 }),
    type: (patch: Partial<Texts>) => act(() => result.current.set(patch)),
    save: (read: () => Promise<Texts>, send = async (_: Texts) => {}) =>
      result.current.saveAll(read, (fields) => fields, send),
  };
}

const FIRST = { text: 'first', title: '' };
const THEIRS = { text: 'by a colleague', title: '' };
const readTheirs = async () => THEIRS;

afterEach(() => {
  resetSessionStores();
});

test('the first save over an unseen text is refused, also when that has arrived behind the typed one', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed' });
  card.show(THEIRS);
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
  const send = jest.fn();
  await act(() => card.save(readTheirs, send));
  expect(send).toHaveBeenCalledWith({ text: 'typed', title: '' });
});

test('two accounts that differ in their last digit are not the same', async () => {
  const card = openCard({ text: '40702810000000000001', title: '' });
  card.type({ text: '40702810000000000002' });
  const read = async () => ({ text: '40702810000000000003', title: '' });
  await act(() => expect(card.save(read)).rejects.toThrow('40702810000000000003'));
});

test.each([
  ['2031-05-03', '03.05.2031'],
  ['2031-05-03T12:00', '03.05.2031 12:00'],
])('a colleague’s %s is told as %s', async (text, told) => {
  const card = openCard(FIRST);
  card.type({ text: '2031-05-10' });
  const saving = () => card.save(async () => ({ text, title: '' }));
  await act(() => expect(saving()).rejects.toThrow(`изменил текст: «${told}»`));
});

test('a toast has room for a refusal to its end, also over a long text', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed' });
  const saving = card.save(async () => ({ ...FIRST, text: 'by a colleague\n'.repeat(30) }));
  await act(() =>
    expect(saving).rejects.toThrow(/^.{100,230}Если повторить, останется ваш вариант\.$/),
  );
});

test('several fields are refused in one sentence, which a toast has room for', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed', title: 'typed' });
  const saving = card.save(async () => ({ text: 'by a colleague', title: 'theirs' }));
  await act(() =>
    expect(saving).rejects.toThrow(
      /^Кто-то уже изменил текст: «by a colleague», название: «theirs»\. Если повторить, останется ваш вариант\.$/,
    ),
  );
});

test('what a toast has no room for is refused by the next save', async () => {
  const names = Array.from({ length: 9 }, (_, at) => `price${at}`);
  const valued = (value: string) => Object.fromEntries(names.map((name) => [name, value]));
  const store = { subscribe: () => () => {} };
  const { result } = renderHook(() =>
    useOverwriteGuard(
      { store, getChanges: () => valued('710') },
      () => '600',
      (name) => `цену товара «Цемент М500 в мешках, ${name}»`,
    ),
  );
  const told = new Set<string>();
  for (let attempt = 0; told.size < names.length; attempt++) {
    expect(attempt).toBeLessThan(5);
    try {
      result.current.check(valued('720'));
    } catch (refusal) {
      expect(String(refusal)).toMatch(/^.{0,250}останется ваш вариант\.$/);
      for (const name of names) if (String(refusal).includes(name)) told.add(name);
    }
  }
  expect(() => result.current.check(valued('720'))).not.toThrow();
});

test('a save that is checked after the next record was opened is held against its own record', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed' });
  const { until, release } = held();
  const saving = expect(card.save(() => until.then(readTheirs))).rejects.toThrow(REFUSED);
  card.show(THEIRS, 'b');
  await release();
  await saving;
});

test('after a lost response the user goes on from what they have sent', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'sent' });
  const lost = () => Promise.reject(new NoResponseError(''));
  await act(() => expect(card.save(async () => FIRST, lost)).rejects.toThrow());
  card.type({ text: 'typed since' });
  // As the server writes it.
  await act(() => card.save(async () => ({ ...FIRST, text: ' sent ' })));
  card.type({ text: 'typed later' });
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
});

test('text that only a save of another field has read and sent is still unseen', async () => {
  const card = openCard(FIRST);
  card.type({ title: 'typed' });
  const { until, release } = held();
  const saving = card.save(readTheirs, () => until);
  card.type({ text: 'typed during that save' });
  await release();
  await saving;
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
});

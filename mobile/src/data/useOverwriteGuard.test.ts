import { held } from '@test/held';
import { act, renderHook } from '@testing-library/react-native';
import { NoResponseError } from '@/lib/http';
import { resetSessionStores } from '@/session/sessionStore';
import { useOverwriteGuard } from './useOverwriteGuard';
import { useRecordForm } from './useRecordForm';

type Texts = { text: string; title: string };

const REFUSALS = { text: 'текст', title: 'название' };
const REFUSED = 'Кто-то уже изменил текст: «by a colleague»';

function openCard(data: Texts & { id?: string }, id = 'a') {
  const { result, rerender } = renderHook(
    (card: { id: string; data: Texts; dataUpdatedAt: number }) =>
      useRecordForm({
        record: ['task', card.id],
        query: card,
        toFields: ({ text, title }: Texts) => ({ text, title }),
        empty: { text: '', title: '' },
        refusals: REFUSALS,
      }),
    { initialProps: { id, data, dataUpdatedAt: 1 } },
  );
  return {
    show: (shown: Texts, of = id) =>
      rerender({ id: of, data: shown, dataUpdatedAt: Date.now() + 1000 }),
    getValues: () => result.current.getValues(),
    type: (patch: Partial<Texts>, shown?: Partial<Texts>) =>
      act(() => result.current.set(patch, shown)),
    save: (
      read: () => Promise<Texts>,
      send: (_: Texts) => Promise<unknown> = async () => {},
      only?: (keyof Texts)[],
    ) => result.current.saveAll(read, (fields) => fields, send, { only }),
    saveChanges: (check: () => Promise<Texts>, send: (_: Partial<Texts>) => Promise<unknown>) =>
      result.current.saveChanges((fields) => fields, send, { check }),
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

test('what arrives behind a dialog that covers its field is unseen', async () => {
  const card = openCard(FIRST);
  card.show(THEIRS);
  card.type({ text: 'chosen' }, FIRST);
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
  const send = jest.fn();
  await act(() => card.save(readTheirs, send));
  expect(send).toHaveBeenCalledWith({ text: 'chosen', title: '' });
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
  const store = { getState: () => ({ sending: null }), subscribe: () => () => {} };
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

test('what was typed during a save goes over what that has stored, however the server writes it', async () => {
  const shown = { id: 'a', ...FIRST };
  const stored = { ...shown, text: '+79001112233' };
  const card = openCard(shown);
  card.type({ text: '8 (900) 111-22-33' });
  const { until, release } = held();
  const saving = card.save(
    async () => FIRST,
    () => until.then(() => stored),
  );
  card.type({ text: '8 (900) 111-22-34' });
  await release();
  await saving;
  await act(() => card.save(async () => stored));
  card.type({ text: 'typed later' });
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
});

test.each([
  ['33,333', '33.33'],
  ['1000,555', '1000,56'],
  ['33,999', '34'],
])(
  '%s that the server has rounded to %s is nobody else’s, also when its response says nothing',
  async (text, stored) => {
    const card = openCard(FIRST);
    card.type({ text });
    const { until, release } = held();
    const saving = card.save(
      async () => FIRST,
      () => until,
    );
    card.type({ text: '35' });
    await release();
    await saving;
    await act(() => card.save(async () => ({ ...FIRST, text: stored })));
  },
);

test('the old sum, typed back during a save without a response, is sent after it, however that was rounded', async () => {
  const card = openCard({ text: '1000', title: '' });
  card.type({ text: '1000,555' });
  const { until, release } = held();
  const lost = async () => {
    await until;
    throw new NoResponseError('');
  };
  const saving = expect(
    card.save(async () => ({ text: '1000', title: '' }), lost),
  ).rejects.toThrow();
  card.type({ text: '1000' });
  await release();
  await saving;
  const rounded = { text: '1000,56', title: '' };
  card.show(rounded);
  const send = jest.fn();
  await act(() => card.save(async () => rounded, send));
  expect(send).toHaveBeenCalledWith({ text: '1000', title: '' });
});

test.each(['8 (900) 000-00-03', '+79000000001'])(
  '%s, typed after a lost phone number and before that arrives as the server writes it, is sent',
  async (text) => {
    const card = openCard({ text: '+79000000001', title: '' });
    card.type({ text: '8 (900) 000-00-02' });
    const lost = () => Promise.reject(new NoResponseError(''));
    const read = async () => ({ text: '+79000000001', title: '' });
    await act(() => expect(card.save(read, lost)).rejects.toThrow());
    card.type({ text });
    const stored = { text: '+79000000002', title: '' };
    card.show(stored);
    const send = jest.fn();
    await act(() => card.save(async () => stored, send));
    expect(send).toHaveBeenCalledWith({ text, title: '' });
  },
);

test.each([
  ['is read', ['first']],
  ['is sent', ['first', 'first, and more']],
])(
  'the old text, typed back while the record %s, makes nothing a colleague’s',
  async (when, typed) => {
    const { until, release } = held();
    const card = openCard(FIRST);
    card.type({ text: 'sent' });
    const read = async () => {
      if (when === 'is read') await until;
      return FIRST;
    };
    const saving = card.save(read, () => until);
    for (const text of typed) card.type({ text });
    await release();
    await saving;
    await act(() => card.save(async () => ({ ...FIRST, text: 'sent' })));
  },
);

test('what a save has stored is still unseen in a field that was only touched before it', async () => {
  const shown = { id: 'a', ...FIRST };
  const theirs = { ...shown, ...THEIRS };
  const card = openCard(shown);
  card.type({ text: 'first, and more' });
  card.type({ text: 'first', title: 'sent' });
  const { until, release } = held();
  const saving = card.save(
    async () => theirs,
    () => until.then(() => ({ ...theirs, title: 'sent' })),
  );
  card.type({ text: 'typed' });
  await release();
  await saving;
  await act(() => expect(card.save(async () => theirs)).rejects.toThrow(REFUSED));
});

test('a field that was only touched during a save is not refused for what it has shown since', async () => {
  const card = openCard(FIRST);
  card.type({ title: 'sent' });
  const { until, release } = held();
  const saving = card.save(
    async () => FIRST,
    () => until,
  );
  card.type({ text: 'typed by mistake' });
  card.type({ text: 'first' });
  const theirs = { ...THEIRS, title: 'sent' };
  card.show(theirs);
  card.type({ text: 'typed over theirs' });
  await release();
  await saving;
  await act(() => card.save(async () => theirs));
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

test.each([
  ['the record', { id: 'a', ...FIRST, text: 'typed' }],
  ['empty', undefined],
])(
  'a text that was once replaced knowingly is unseen when a colleague sets it again, if the response is %s',
  async (_, response) => {
    const card = openCard({ id: 'a', ...FIRST });
    card.type({ text: 'typed' });
    await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
    const { until, release } = held();
    const saving = card.save(readTheirs, () => until.then(() => response));
    card.type({ text: 'typed during that save' });
    await release();
    await saving;
    await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
  },
);

test('a title that can’t be emptied is nobody else’s after an attempt to empty it', async () => {
  const card = openCard({ ...FIRST, title: 'kept' });
  card.type({ title: '' });
  const { until, release } = held();
  const saving = card.save(
    async () => ({ ...FIRST, title: 'kept' }),
    () => until,
  );
  card.type({ title: 'typed during that save' });
  await release();
  await saving;
  await act(() => card.save(async () => ({ ...FIRST, title: 'kept' })));
});

test('of two rows that are saved at once, the one that fails is sent again without a refusal', async () => {
  const card = openCard({ text: 'first', title: 'first' });
  card.type({ text: 'typed', title: 'typed' });
  const { until, release } = held();
  const read = async () => ({ text: 'first', title: 'first' });
  const failing = card.save(read, () => until.then(() => Promise.reject(new Error())), ['text']);
  const saving = card.save(read, () => until, ['title']);
  const failed = expect(failing).rejects.toThrow();
  await release();
  await Promise.all([failed, saving]);
  await act(() => card.save(async () => ({ text: 'first', title: 'typed' }), undefined, ['text']));
});

test('the old text, typed back during a save, does not give way to a colleague’s that arrives then', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'sent' });
  const { until, release } = held();
  const saving = card.save(
    async () => FIRST,
    () => until,
  );
  await act(async () => {});
  card.type({ text: 'first' });
  card.show(THEIRS);
  await release();
  await saving;
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
  expect(card.getValues().text).toBe('first');
});

test('what is typed back and on while two rows are being saved is held against its own row', async () => {
  const card = openCard({ text: 'first', title: 'first' });
  const [one, two] = [held(), held()];
  const read = async () => ({ text: 'first', title: 'first' });
  card.type({ title: 'typed' });
  const first = card.save(read, () => one.until, ['title']);
  card.type({ text: 'typed' });
  const second = card.save(read, () => two.until, ['text']);
  for (const text of ['first', 'typed on']) card.type({ text });
  await one.release();
  await first;
  await two.release();
  await second;
  await act(() => card.save(async () => ({ text: 'typed', title: 'typed' }), undefined, ['text']));
});

test('a colleague’s title that arrives while the save of a text checks the record stays', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed' });
  const latest = { ...FIRST, title: 'by a colleague' };
  const send = jest.fn();
  const check = async () => {
    card.show(latest);
    return latest;
  };
  await card.saveChanges(check, send);
  expect(send).toHaveBeenCalledWith({ text: 'typed' });
});

test.each([
  ['typed', 'has arrived'],
  ['typed', 'has yet to arrive'],
  ['typed on', 'has arrived'],
  ['first', 'has arrived'],
])(
  'after a save without a response «%s» stays over what one refusal has told of, which %s',
  async (text, when) => {
    const card = openCard(FIRST);
    card.type({ text: 'typed' });
    const lost = () => Promise.reject(new NoResponseError(''));
    await act(() => expect(card.save(async () => FIRST, lost)).rejects.toThrow());
    card.type({ text });
    await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
    if (when === 'has arrived') card.show(THEIRS);
    const send = jest.fn();
    await act(() => card.save(async () => ({ ...THEIRS, title: 'theirs' }), send));
    expect(send).toHaveBeenCalledWith({ text, title: 'theirs' });
  },
);

test.each(['typed', 'typed on', 'first'])(
  'after a save without a response «%s» does not give way to what colleagues set',
  async (text) => {
    const card = openCard(FIRST);
    card.type({ text: 'typed' });
    const lost = () => Promise.reject(new NoResponseError(''));
    await act(() => expect(card.save(async () => FIRST, lost)).rejects.toThrow());
    card.type({ text });
    for (const theirs of [THEIRS, { ...THEIRS, text: 'by another one' }]) {
      card.show(theirs);
      expect(card.getValues().text).toBe(text);
      const saving = () => card.save(async () => theirs);
      await act(() => expect(saving()).rejects.toThrow(theirs.text));
    }
    const send = jest.fn();
    await act(() => card.save(async () => ({ ...THEIRS, text: 'by another one' }), send));
    expect(send).toHaveBeenCalledWith({ text, title: '' });
  },
);

test('a text that was refused after a lost save and then cancelled does not come back with the next save', async () => {
  const card = openCard(FIRST);
  card.type({ text: 'typed' });
  const lost = () => Promise.reject(new NoResponseError(''));
  await act(() => expect(card.save(async () => FIRST, lost)).rejects.toThrow());
  await act(() => expect(card.save(readTheirs)).rejects.toThrow(REFUSED));
  card.show(THEIRS);
  card.show(FIRST, 'b');
  card.show(THEIRS);
  card.type({ title: 'new title' });
  const send = jest.fn();
  await act(() => card.save(readTheirs, send));
  expect(send).toHaveBeenCalledWith({ text: 'by a colleague', title: 'new title' });
});

import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { recordToasts } from '@test/recordToasts';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import { useAlerts } from '@/toast/systemAlert';
import { ProposalWizardModal } from './ProposalWizardModal';

const wizard = (editProposalId: string | null, onCreated?: () => void) => (
  <ProposalWizardModal
    visible
    context={{ dealId: 'deal', counterpartyId: null }}
    editProposalId={editProposalId}
    onClose={() => {}}
    onCreated={onCreated}
  />
);

const sectionsOf = (text: string) => [
  { key: 'k', title: 'Раздел', blocks: [{ type: 'paragraph', text }] },
];
const stored = (id: string) => ({ id, title: id, sections: sectionsOf(`Текст ${id}`) });

/** Serves stored proposals, and holds the requests to one path until `release`. */
function serveHolding(heldPath: string, body: unknown) {
  const { until, release } = held();
  const calls = fakeBackend(async ({ path }) => {
    if (path !== heldPath) return { body: stored(path.split('/')[2] ?? '') };
    await until;
    return { body };
  });
  return { calls, release };
}

afterEach(() => useAlerts.setState({ alerts: [] }));

test('going back to the first step updates the created proposal, and closing refetches the lists', async () => {
  const calls = fakeBackend(() => ({ body: { id: 'new' } }));
  queryClient.setQueryData(['proposals', 'deal', 'deal'], []);
  const { rerender, unmount } = renderInApp(wizard(null));
  fireEvent.press(await screen.findByText('Далее'));
  await screen.findByText('Мастер КП — шаг 2/3');
  // Hosts pass a new context object on every render.
  rerender(wizard(null));
  fireEvent.press(screen.getByText('Назад'));
  fireEvent.press(screen.getByText('Далее'));
  await screen.findByText('Мастер КП — шаг 2/3');

  const title = 'Коммерческое предложение';
  expect(calls.filter(({ method }) => method !== 'GET')).toMatchObject([
    { method: 'POST', body: { title, dealId: 'deal' } },
    { path: '/proposals/new', body: { title, validUntil: null, templateOverrideJson: null } },
  ]);
  unmount();
  expect(queryClient.getQueryState(['proposals', 'deal', 'deal'])?.isInvalidated).toBe(true);
});

test('a creation is not repeated, although its response and the next one were lost', async () => {
  const listed = [{ id: 'old', title: 'Коммерческое предложение' }];
  let lost = 0;
  const calls = fakeBackend(({ method, path, body }) => {
    if (method === 'POST') listed.unshift({ id: 'new', title: 'Коммерческое предложение' });
    if (method === 'PATCH') Object.assign(listed[0] ?? {}, body);
    if (method !== 'GET' && ++lost < 3) throw new Error('The connection broke.');
    return { body: path.startsWith('/proposals?') ? { items: [...listed] } : { id: 'new' } };
  });
  renderInApp(wizard(null));
  fireEvent.press(await screen.findByText('Далее'));
  const fails = () =>
    waitFor(() => {
      expect(useAlerts.getState().alerts).toHaveLength(1);
      expect(screen.getByText('Далее')).toBeEnabled();
    });
  await fails();
  fireEvent.changeText(screen.getByDisplayValue('Коммерческое предложение'), 'Веранда');
  useAlerts.setState({ alerts: [] });
  fireEvent.press(screen.getByText('Далее'));
  await fails();
  fireEvent.press(screen.getByText('Далее'));
  await screen.findByText('Мастер КП — шаг 2/3');
  const update = { method: 'PATCH', path: '/proposals/new', body: { title: 'Веранда' } };
  expect(calls.filter(({ method }) => method !== 'GET')).toMatchObject([
    { method: 'POST' },
    update,
    update,
  ]);
});

test('a colleague’s proposal of the same title isn’t taken for one that was refused', async () => {
  let isRefused = true;
  const calls = fakeBackend(({ method, path }) => {
    if (method === 'POST' && isRefused) return { status: 400 };
    if (method === 'POST') return { body: { id: 'mine' } };
    const hers = isRefused ? [] : [{ id: 'hers', title: 'Коммерческое предложение' }];
    return { body: path.startsWith('/proposals?') ? { items: hers } : { id: 'mine' } };
  });
  renderInApp(wizard(null));
  fireEvent.press(await screen.findByText('Далее'));
  await waitFor(() => expect(useAlerts.getState().alerts).toHaveLength(1));
  isRefused = false;
  fireEvent.press(screen.getByText('Далее'));
  await screen.findByText('Мастер КП — шаг 2/3');
  expect(calls.filter(({ method }) => method !== 'GET').map(({ method }) => method)).toEqual([
    'POST',
    'POST',
  ]);
});

test.each([
  { validUntil: '2027-02-01T00:00:00.000Z' },
  { templateOverrideJson: { headerText: 'Её шапка' } },
  { sections: sectionsOf('Её текст') },
  { status: 'cancelled' },
])('a colleague’s proposal of the same title isn’t taken for a lost one: %j', async (theirs) => {
  const listed: object[] = [];
  const calls = fakeBackend(({ method, path }) => {
    if (method === 'POST' && listed.length === 0) {
      listed.push({ id: 'hers', title: 'Коммерческое предложение', ...theirs });
      throw new Error('The connection broke.');
    }
    return { body: path.startsWith('/proposals?') ? { items: [...listed] } : { id: 'new' } };
  });
  renderInApp(wizard(null));
  fireEvent.press(await screen.findByText('Далее'));
  await waitFor(() => expect(useAlerts.getState().alerts).toHaveLength(1));
  await waitFor(() => expect(screen.getByText('Далее')).toBeEnabled());
  fireEvent.press(screen.getByText('Далее'));
  await screen.findByText('Мастер КП — шаг 2/3');
  expect(calls.flatMap(({ method }) => (method === 'GET' ? [] : method))).toEqual(['POST', 'POST']);
});

test('a wizard that is opened again after a lost creation asks before it creates', async () => {
  const calls = fakeBackend(({ method }) => {
    if (method === 'POST') throw new Error('The connection broke.');
    return { body: { items: [] } };
  });
  const create = async (alerts: number) => {
    const { unmount } = renderInApp(wizard(null));
    fireEvent.press(await screen.findByText('Далее'));
    await waitFor(() => expect(useAlerts.getState().alerts).toHaveLength(alerts));
    unmount();
  };
  await create(1);
  await create(2);
  expect(useAlerts.getState().alerts[1]?.title).toBe('Создать ещё раз?');
  expect(calls.filter(({ method }) => method === 'POST')).toHaveLength(1);
});

test('a creation that outlasts its wizard is reported in the next one', async () => {
  const creation = held();
  fakeBackend(async ({ method }) => {
    if (method === 'POST') await creation.until;
    return { body: method === 'POST' ? { id: 'new' } : { items: [] } };
  });
  const toasts = recordToasts();
  const { unmount } = renderInApp(wizard(null));
  fireEvent.changeText(await screen.findByDisplayValue('Коммерческое предложение'), 'Навес');
  fireEvent.press(screen.getByText('Далее'));
  await waitFor(() => expect(screen.getByText('Далее')).toBeDisabled());
  unmount();
  renderInApp(wizard(null));
  await screen.findByDisplayValue('Навес');
  await creation.release();
  await screen.findByDisplayValue('Коммерческое предложение');
  expect(toasts).toEqual(['Предложение «Навес» создано']);
});

test('texts of the proposal are back on its first step after the company’s template was saved', async () => {
  const proposal = { id: 'a', title: 'Навес', templateOverrideJson: { headerText: 'Шапка 1' } };
  fakeBackend(({ body }) => ({ body: Object.assign(proposal, body) }));
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Подвал'), 'Подвал 1');
  fireEvent.press(screen.getByText('Использовать шаблон компании'));
  fireEvent.press(screen.getByText('Далее'));
  fireEvent.press(await screen.findByText('Назад'));
  fireEvent.press(screen.getByText('Переопределить для этого коммерческого предложения'));
  expect(screen.getByLabelText('Шапка')).toHaveProp('value', 'Шапка 1');
  expect(screen.getByLabelText('Подвал')).toHaveProp('value', 'Подвал 1');
});

test('a header that was deleted before the save doesn’t come back', async () => {
  const proposal = { id: 'a', title: 'Навес', templateOverrideJson: null };
  fakeBackend(({ body }) => ({ body: Object.assign(proposal, body) }));
  renderInApp(wizard('a'));
  const choosesOwn = 'Переопределить для этого коммерческого предложения';
  fireEvent.press(await screen.findByText(choosesOwn));
  fireEvent.changeText(screen.getByLabelText('Шапка'), 'Шапка 1');
  fireEvent.press(screen.getByText('Использовать шаблон компании'));
  fireEvent.press(screen.getByText(choosesOwn));
  expect(screen.getByLabelText('Шапка')).toHaveProp('value', 'Шапка 1');
  fireEvent.changeText(screen.getByLabelText('Шапка'), '');
  fireEvent.press(screen.getByText('Далее'));
  fireEvent.press(await screen.findByText('Назад'));
  fireEvent.press(screen.getByText(choosesOwn));
  expect(screen.getByLabelText('Шапка')).toHaveProp('value', '');
});

test('own texts taken back after a save without a response are stored again', async () => {
  const texts = { headerText: 'Шапка 1', footerText: 'Подвал 1' };
  const proposal = { id: 'a', title: 'Навес', templateOverrideJson: texts };
  let isOnline = true;
  const calls = fakeBackend(({ method, body }) => {
    if (isOnline) Object.assign(proposal, body);
    if (method === 'PATCH' && calls.filter((call) => call.method === method).length === 1) {
      isOnline = false;
    }
    if (!isOnline) throw new Error('lost');
    return { body: proposal };
  });
  renderInApp(wizard('a'));
  fireEvent.press(await screen.findByText('Использовать шаблон компании'));
  fireEvent.press(screen.getByText('Далее'));
  fireEvent.press(await screen.findByText('OK'));
  expect(proposal.templateOverrideJson).toBeNull();
  fireEvent.press(screen.getByText('Переопределить для этого коммерческого предложения'));
  isOnline = true;
  fireEvent.press(screen.getByText('Далее'));
  await waitFor(() => expect(proposal.templateOverrideJson).toEqual(texts));
});

test('a colleague’s new header is not dropped unseen for the company’s template', async () => {
  const proposal = { id: 'a', title: 'Навес', templateOverrideJson: { headerText: 'Шапка 1' } };
  const calls = fakeBackend(({ body }) => ({ body: Object.assign(proposal, body) }));
  const sent = () => calls.filter(({ method }) => method === 'PATCH');
  renderInApp(wizard('a'));
  fireEvent.press(await screen.findByText('Использовать шаблон компании'));
  proposal.templateOverrideJson = { headerText: 'Шапка коллеги' };
  fireEvent.press(screen.getByText('Далее'));
  await waitFor(() =>
    expect(useAlerts.getState().alerts).toMatchObject([
      { text: expect.stringContaining('Кто-то уже изменил шапку: «Шапка коллеги».') },
    ]),
  );
  expect(sent()).toEqual([]);
  fireEvent.press(screen.getByText('Далее'));
  await waitFor(() => expect(sent()).toMatchObject([{ body: { templateOverrideJson: null } }]));
});

test('a proposal that failed to load offers nothing to save', async () => {
  fakeBackend(({ path }) => (path === '/proposals/b' ? { status: 500 } : { body: stored('a') }));
  const { rerender } = renderInApp(wizard('a'));
  await screen.findByDisplayValue('Текст a');
  rerender(wizard('b'));
  await screen.findByText('Ошибка');
  expect(screen.queryByText(/далее/i, { includeHiddenElements: true })).toBeNull();
});

/** Answers the question whether the new text may replace the old one. */
function regenerate() {
  fireEvent.press(screen.getByText('Перегенерировать по стандарту'));
  act(() => useAlerts.getState().alerts[0]?.buttons[1]?.onPress?.());
}

test('a late generation does not reach the next proposal', async () => {
  const { calls, release } = serveHolding('/proposals/a/generate-text', {
    sections: sectionsOf('Поздний текст'),
  });
  const { rerender } = renderInApp(wizard('a'));
  fireEvent.press(await screen.findByText(/^Сгенерировать без обязательных полей/));
  regenerate();
  await screen.findByText('Идёт генерация… 0с (обычно до 3 мин)');
  rerender(wizard('b'));
  await screen.findByDisplayValue('Текст b');
  await release();
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByText('Редактирование КП — шаг 3/3');
  expect(calls.find(({ method }) => method === 'PATCH')).toMatchObject({
    path: '/proposals/b',
    body: { bodyJson: { sections: sectionsOf('Текст b') } },
  });
});

test('a refusal is not repeated for a section named like a part of the memo', async () => {
  const sections = (text: string) => [{ ...sectionsOf(text)[0], key: 'problemFacts' }];
  const server = { id: 'a', title: 'a', sections: sections('Старая') };
  const calls = fakeBackend(() => ({ body: server }));
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Раздел'), 'Моя');
  server.sections = sections('Её');
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await waitFor(() => expect(useAlerts.getState().alerts.at(-1)?.text).toMatch(/«Её»/));
  await waitFor(() => expect(screen.getByText('Сохранить текст и далее')).toBeEnabled());
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByText('Редактирование КП — шаг 3/3');
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toMatchObject({
    bodyJson: { sections: sections('Моя') },
  });
});

test('a saved text keeps the section and the memo that a colleague has changed', async () => {
  const section = (key: string, text: string) => ({ ...sectionsOf(text)[0], key, title: key });
  const server = {
    id: 'a',
    title: 'a',
    sections: [section('Цель', 'Старая'), section('Срок', 'Май')],
    bodyJson: { aiMemo: {} },
  };
  const calls = fakeBackend(() => ({ body: server }));
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Цель'), 'Новая');
  server.sections = [section('Цель', 'Старая'), section('Срок', 'Июнь')];
  server.bodyJson = { aiMemo: { singleCta: 'Позвонить' } };
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByText('Редактирование КП — шаг 3/3');
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual({
    bodyJson: {
      contentFormat: 'sections',
      sections: [section('Цель', 'Новая'), section('Срок', 'Июнь')],
      aiMemo: { singleCta: 'Позвонить' },
    },
  });
});

test.each(['at the save', 'at once'])(
  'a typed footer is saved, although a colleague’s return to the company’s template is seen %s',
  async (seen) => {
    const server = {
      id: 'a',
      title: 'a',
      templateOverrideJson: { headerText: 'Её' } as object | null,
    };
    const calls = fakeBackend(() => ({ body: server }));
    renderInApp(wizard('a'));
    fireEvent.changeText(await screen.findByLabelText('Подвал'), 'Скидка до мая');
    server.templateOverrideJson = null;
    if (seen === 'at once') {
      await act(() => queryClient.refetchQueries());
      expect(screen.getByLabelText('Подвал')).toHaveDisplayValue('Скидка до мая');
    }
    fireEvent.press(screen.getByText('Далее'));
    await screen.findByText('Редактирование КП — шаг 2/3');
    expect(calls.find(({ method }) => method === 'PATCH')?.body).toMatchObject({
      templateOverrideJson: { footerText: 'Скидка до мая' },
    });
  },
);

test('a generation keeps the memo that a colleague has written meanwhile', async () => {
  const server = { id: 'a', title: 'a', sections: sectionsOf('Старый'), bodyJson: { aiMemo: {} } };
  const calls = fakeBackend(() => ({ body: server }));
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Главный результат'), 'Веранда к маю');
  fireEvent.press(screen.getByText(/^Сгенерировать без обязательных полей/));
  server.bodyJson = { aiMemo: { proofPoints: 'Пять веранд' } };
  regenerate();
  await waitFor(() => expect(calls.some(({ method }) => method === 'POST')).toBe(true));
  expect(calls.find(({ method }) => method === 'POST')?.body).toEqual({
    aiMemo: { promisedResult: 'Веранда к маю', proofPoints: 'Пять веранд' },
  });
});

test.each(['during a generation', 'after it, before the record is read again'])(
  'what is emptied in the memo %s does not come back',
  async (when) => {
    const isDuring = when === 'during a generation';
    const server = {
      id: 'a',
      title: 'a',
      sections: sectionsOf('Старый'),
      bodyJson: { aiMemo: {} },
    };
    const [generation, reading] = [held(), held()];
    const calls = fakeBackend(async ({ method, body }) => {
      if (method === 'POST') {
        await generation.until;
        Object.assign(server, { sections: sectionsOf('Новый'), bodyJson: body });
      } else if (!isDuring && calls.some((call) => call.method === 'POST')) await reading.until;
      return { body: { ...server } };
    });
    renderInApp(wizard('a'));
    fireEvent.changeText(await screen.findByLabelText('Главный результат'), 'Скидка 50 %');
    fireEvent.press(screen.getByText(/^Сгенерировать без обязательных полей/));
    regenerate();
    await waitFor(() => expect(calls.some(({ method }) => method === 'POST')).toBe(true));
    const empty = () => fireEvent.changeText(screen.getByLabelText('Главный результат'), '');
    if (isDuring) empty();
    await generation.release();
    await screen.findByDisplayValue('Новый');
    await waitFor(() => expect(screen.getByText('Сохранить текст и далее')).toBeEnabled());
    if (!isDuring) empty();
    await reading.release();
    fireEvent.press(screen.getByText('Сохранить текст и далее'));
    await screen.findByText('Редактирование КП — шаг 3/3');
    expect(calls.find(({ method }) => method === 'PATCH')?.body).toMatchObject({
      bodyJson: { aiMemo: { promisedResult: '' } },
    });
  },
);

test('what was typed and taken back during a generation is not asked about', async () => {
  const server = { id: 'a', title: 'a', sections: sectionsOf('Старый'), bodyJson: { aiMemo: {} } };
  const generation = held();
  const calls = fakeBackend(async ({ method }) => {
    if (method === 'POST') await generation.until;
    return { body: server };
  });
  renderInApp(wizard('a'));
  fireEvent.press(await screen.findByText(/^Сгенерировать без обязательных полей/));
  regenerate();
  await waitFor(() => expect(calls.some(({ method }) => method === 'POST')).toBe(true));
  for (const text of ['Скидка', '']) {
    fireEvent.changeText(screen.getByLabelText('Главный результат'), text);
  }
  await generation.release();
  await waitFor(() => expect(screen.getByText('Сохранить текст и далее')).toBeEnabled());
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  fireEvent.press(screen.getAllByLabelText('Назад')[0] as never);
  expect(useAlerts.getState().alerts.at(-1)?.title).not.toBe('Закрыть без сохранения?');
});

test.each(['Сохранить текст и далее', 'Перегенерировать по стандарту'])(
  'a colleague’s text in the memo is not replaced unseen by «%s»',
  async (button) => {
    const server = { id: 'a', title: 'a', sections: sectionsOf('Текст'), bodyJson: { aiMemo: {} } };
    const calls = fakeBackend(() => ({ body: server }));
    renderInApp(wizard('a'));
    fireEvent.changeText(await screen.findByLabelText('Проблема и факты'), 'Тесно');
    fireEvent.press(screen.getByText(/^Сгенерировать без обязательных полей/));
    server.bodyJson = { aiMemo: { problemFacts: 'Очередь до двери' } };
    const sends = async () => {
      useAlerts.setState({ alerts: [] });
      await waitFor(() => expect(screen.getByText(button)).toBeEnabled());
      if (button.startsWith('Перегенерировать')) regenerate();
      else fireEvent.press(screen.getByText(button));
    };
    await sends();
    await waitFor(() =>
      expect(useAlerts.getState().alerts.at(-1)?.text).toMatch(/«Очередь до двери»/),
    );
    expect(calls.every(({ method }) => method === 'GET')).toBe(true);
    await sends();
    await waitFor(() => expect(calls.some(({ method }) => method !== 'GET')).toBe(true));
  },
);

test.each(['headerText', 'phone'])(
  'a colleague’s %s of a proposal is not replaced unseen',
  async (name) => {
    const server = { id: 'a', title: 'a', templateOverrideJson: { [name]: 'Прежняя' } };
    const calls = fakeBackend(() => ({ body: server }));
    renderInApp(wizard('a'));
    fireEvent.changeText(await screen.findByDisplayValue('Прежняя'), 'Моя');
    server.templateOverrideJson = { [name]: 'Её' };
    fireEvent.press(screen.getByText('Далее'));
    await waitFor(() => expect(useAlerts.getState().alerts.at(-1)?.text).toMatch(/«Её»/));
    expect(calls.every(({ method }) => method === 'GET')).toBe(true);
    await waitFor(() => expect(screen.getByText('Далее')).toBeEnabled());
    fireEvent.press(screen.getByText('Далее'));
    await screen.findByText(/шаг 2/);
    expect(calls.find(({ method }) => method === 'PATCH')?.body).toMatchObject({
      templateOverrideJson: { [name]: 'Моя' },
    });
  },
);

test('a first text isn’t generated over one that a colleague has written meanwhile', async () => {
  const server = { id: 'a', title: 'a', sections: [] as object[] };
  const calls = fakeBackend(() => ({ body: server }));
  renderInApp(wizard('a'));
  fireEvent.press(await screen.findByText('Далее'));
  fireEvent.press(await screen.findByText(/^Сгенерировать без обязательных полей/));
  server.sections = sectionsOf('Её');
  fireEvent.press(screen.getByText('Сгенерировать по стандарту'));
  await screen.findByDisplayValue('Её');
  expect(calls.some(({ method }) => method === 'POST')).toBe(false);
});

test('a text that a lost save has stored does not undo a colleague’s next one', async () => {
  const stored = { sections: sectionsOf('Старый'), bodyJson: { aiMemo: {} } };
  let isLost = true;
  const calls = fakeBackend(({ method, body }) => {
    if (method === 'PATCH') {
      const { bodyJson } = body as {
        bodyJson: typeof stored.bodyJson & Pick<typeof stored, 'sections'>;
      };
      Object.assign(stored, { bodyJson, sections: bodyJson.sections });
      if (isLost) throw new Error('The connection broke.');
    }
    return { body: { id: 'a', title: 'a', ...stored } };
  });
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Раздел'), 'Мой');
  fireEvent.changeText(screen.getByLabelText('Главный результат'), 'Моя цель');
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await waitFor(() => expect(useAlerts.getState().alerts).toHaveLength(1));
  await waitFor(() => expect(screen.getByText('Сохранить текст и далее')).toBeEnabled());

  isLost = false;
  const hers = { sections: sectionsOf('Её'), aiMemo: { promisedResult: 'Её цель' } };
  Object.assign(stored, { sections: hers.sections, bodyJson: { aiMemo: hers.aiMemo } });
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByText('Редактирование КП — шаг 3/3');
  expect(calls.findLast(({ method }) => method === 'PATCH')?.body).toMatchObject({
    bodyJson: hers,
  });
});

test('the old text, typed back after a save of which nothing was heard, is stored', async () => {
  const record = { id: 'a', title: 'a', sections: sectionsOf('Цена 100') };
  let isOffline = false;
  const calls = fakeBackend(({ method, body }) => {
    if (method === 'PATCH') {
      isOffline = record.sections[0]?.blocks[0]?.text === 'Цена 100';
      Object.assign(record, (body as { bodyJson: object }).bodyJson);
    }
    if (isOffline) throw new Error('The connection broke.');
    return { body: record };
  });
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Раздел'), 'Цена 900');
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await waitFor(() => expect(useAlerts.getState().alerts).toHaveLength(1));
  await waitFor(() => expect(screen.getByText('Сохранить текст и далее')).toBeEnabled());
  fireEvent.changeText(screen.getByLabelText('Раздел'), 'Цена 100');
  isOffline = false;
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByText('Редактирование КП — шаг 3/3');
  expect(calls.findLast(({ method }) => method === 'PATCH')?.body).toMatchObject({
    bodyJson: { sections: sectionsOf('Цена 100') },
  });
});

test('what was typed into sections that a colleague has replaced can still be copied', async () => {
  const server = { id: 'a', title: 'a', sections: sectionsOf('Старый') };
  const calls = fakeBackend(() => ({ body: server }));
  renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Раздел'), 'Мой');
  server.sections = [{ key: 'new', title: 'Новый раздел', blocks: [] }];
  fireEvent.press(screen.getByText('Сохранить текст и далее'));
  await screen.findByLabelText('Новый раздел');
  screen.getByText('Мой');
  expect(calls.some(({ method }) => method === 'PATCH')).toBe(false);
});

test('a wizard that is opened again during a generation can’t save the old text', async () => {
  const generation = held();
  let sections = sectionsOf('Старый');
  fakeBackend(async ({ path }) => {
    if (!path.endsWith('/generate-text')) return { body: { id: 'a', title: 'a', sections } };
    await generation.until;
    sections = sectionsOf('Новый');
    return { body: { sections } };
  });
  const { unmount } = renderInApp(wizard('a'));
  fireEvent.changeText(await screen.findByLabelText('Главный результат'), 'Веранда к маю');
  fireEvent.press(screen.getByText(/^Сгенерировать без обязательных полей/));
  regenerate();
  await screen.findByText(/^Идёт генерация…/);
  unmount();

  renderInApp(wizard('a'));
  expect(await screen.findByDisplayValue('Старый')).toBeDisabled();
  // Should the generation fail, it would have to be typed again.
  screen.getByDisplayValue('Веранда к маю');
  expect(screen.getByText(/^Идёт генерация…/)).toBeDisabled();
  expect(screen.getByText('Сохранить текст и далее')).toBeDisabled();
  await generation.release();
  expect(await screen.findByDisplayValue('Новый')).toBeEnabled();
  expect(screen.getByText('Сохранить текст и далее')).toBeEnabled();
});

test('a late PDF names its proposal over the next one, which stays open', async () => {
  const { release } = serveHolding('/proposals/a/generate-pdf', {});
  const onCreated = jest.fn();
  const { rerender } = renderInApp(wizard('a', onCreated));
  fireEvent.press(await screen.findByText('Сохранить текст и далее'));
  fireEvent.press(await screen.findByText('PDF'));
  rerender(wizard('b', onCreated));
  await release();
  await waitFor(() =>
    expect(useAlerts.getState().alerts).toMatchObject([{ text: 'PDF сформирован: «a»' }]),
  );
  expect(onCreated).not.toHaveBeenCalled();
});

import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAlerts } from '@/toast/systemAlert';
import { PresentationDetailWizard } from './PresentationDetailWizard';

const openWizard = () =>
  renderInApp(
    <PresentationDetailWizard
      canWrite
      presentationId="p"
      onDuplicated={() => {}}
      onClose={() => {}}
    />,
  );

test('nothing can be typed over a brief that has not loaded', async () => {
  const loading = held();
  fakeBackend(async () => {
    await loading.until;
    return { body: { id: 'p', title: 'Дом', status: 'draft', brief: { goal: 'Договор' } } };
  });
  openWizard();
  await screen.findByText('1. Бриф');
  expect(screen.queryByLabelText('Цель *')).toBeNull();
  await loading.release();
  expect((await screen.findByLabelText('Цель *')).props.value).toBe('Договор');
});

test('a shortened slide takes no command until its new text is in sight', async () => {
  const refetch = held();
  const failures = [{ status: 500 }, { status: 500 }];
  const body = { text: 'Длинный текст' };
  fakeBackend(async ({ method, path }) => {
    if (method === 'POST') {
      body.text = 'Текст';
      return {};
    }
    if (path.endsWith('/slides')) {
      const text = body.text;
      if (text === 'Текст') {
        await refetch.until;
        const failure = failures.pop();
        if (failure) return failure;
      }
      const slide = { id: 's', order: 1, title: 'Срок', hasVersionPrev: true };
      return { body: { items: [{ ...slide, layout: 'text', body: { text } }] } };
    }
    return { body: path.endsWith('/p') ? { id: 'p', title: 'Дом', status: 'ready' } : [] };
  });
  openWizard();
  fireEvent.press(await screen.findByText('Срок'));
  fireEvent.press(await screen.findByText('Сократи'));
  await waitFor(() => expect(body.text).toBe('Текст'));
  const restore = () => screen.getByRole('button', { name: 'Вернуть предыдущий' });
  expect(restore()).toBeDisabled();
  await refetch.release();
  // A failed read is tried once more after a second.
  const [retry] = await screen.findAllByText('Повторить', {}, { timeout: 4000 });
  expect(restore()).toBeDisabled();
  fireEvent.press(retry);
  await waitFor(() => expect(restore()).toBeEnabled());
  expect(screen.getAllByText('Текст')).not.toHaveLength(0);
});

test('a presentation is not created unnoticed without the edits of its structure', async () => {
  const approval = held();
  const slides = [{ id: 's', order: 1, title: 'Срок', mainIdea: '' }];
  fakeBackend(async ({ path }) => {
    if (path.endsWith('/approve')) await approval.until;
    if (path.endsWith('/structure')) return { body: { current: { slides, conflicts: [] } } };
    const deck = { id: 'p', status: 'structure_review', designThemeId: 'forest' };
    return { body: path.endsWith('/p') ? deck : [] };
  });
  openWizard();
  fireEvent.press(await screen.findByText('Срок'));
  fireEvent.changeText(await screen.findByPlaceholderText('Заголовок'), 'Срок работ');
  fireEvent.press(screen.getByText('Готово'));
  fireEvent.press(await screen.findByText('К дизайну'));
  await screen.findByText(/^Правки слайдов не сохранены/);

  fireEvent.press(screen.getByText('3. Структура'));
  fireEvent.press(await screen.findByText('Утвердить'));
  fireEvent.press(screen.getByText('4. Дизайн'));
  const create = await screen.findByRole('button', { name: 'Создать презентацию' });
  expect(create).toBeDisabled();
  await approval.release();
  await waitFor(() => expect(create).toBeEnabled());
  expect(screen.queryByText(/^Правки слайдов/)).toBeNull();
});

test('slides that are ready are replaced only after a question', async () => {
  const calls = fakeBackend(({ path }) => ({
    body: path.endsWith('/p') ? { id: 'p', status: 'ready', designThemeId: 'forest' } : [],
  }));
  openWizard();
  fireEvent.press(await screen.findByText('5. Генерация'));
  fireEvent.press(await screen.findByText('Запустить генерацию'));
  const [question] = useAlerts.getState().alerts;
  expect(question?.title).toBe('Заменить слайды?');
  expect(calls.filter(({ method }) => method === 'POST')).toEqual([]);
  act(() => question?.buttons[1]?.onPress?.());
  await waitFor(() =>
    expect(calls).toContainEqual(
      expect.objectContaining({ method: 'POST', path: '/presentations/p/generate' }),
    ),
  );
});

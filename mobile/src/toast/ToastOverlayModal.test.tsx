import { renderInApp } from '@test/render';
import { act, screen, within } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { create } from 'zustand';
import { AppModal } from '@/components/modals/AppModal';
import { notifyError, notifyInfo } from './notify';
import { ToastOverlayModal } from './ToastOverlayModal';

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
});

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const isShown = (text: string) => screen.queryByText(text) !== null;

test('the newest message replaces the one before and stays for its own time', () => {
  renderInApp(<ToastOverlayModal />);
  act(() => notifyInfo('Сохранено'));
  pass(1000);
  act(() => notifyError('Нет связи'));
  expect([isShown('Сохранено'), isShown('Нет связи')]).toEqual([false, true]);
  pass(4400);
  expect(isShown('Нет связи')).toBe(true);
  pass(600);
  expect(isShown('Нет связи')).toBe(false);

  act(() => notifyInfo('Готово'));
  pass(3100);
  expect(isShown('Готово')).toBe(true);
  pass(600);
  expect(isShown('Готово')).toBe(false);
});

test('a message shows only in the topmost modal', () => {
  renderInApp(
    <>
      <AppModal visible label="Карточка" onClose={() => {}}>
        {null}
      </AppModal>
      <AppModal visible label="Список" onClose={() => {}}>
        {null}
      </AppModal>
      <ToastOverlayModal />
    </>,
  );
  pass(10);
  act(() => notifyError('Нет связи'));
  const modals = screen.UNSAFE_getAllByType(Modal).map((modal) => within(modal));
  expect(modals.map((modal) => modal.queryByText('Нет связи') !== null)).toEqual([false, true]);
  expect(screen.getAllByText('Нет связи')).toHaveLength(1);
});

const useLateModal = create(() => ({ visible: false }));

const LateModal = () => (
  <AppModal visible={useLateModal().visible} onClose={() => {}}>
    {null}
  </AppModal>
);

test.each([
  ['fade-in', 100],
  ['fade-out', 3500],
])('a modal that opens during the %s does not leave the toast stuck', (_, openAt) => {
  useLateModal.setState({ visible: false });
  renderInApp(
    <>
      <LateModal />
      <ToastOverlayModal />
    </>,
  );
  act(() => notifyInfo('Сохранено'));
  pass(openAt);
  act(() => useLateModal.setState({ visible: true }));
  pass(10);
  expect(within(screen.UNSAFE_getByType(Modal)).queryByText('Сохранено')).not.toBeNull();
  pass(4000);
  expect(isShown('Сохранено')).toBe(false);
});

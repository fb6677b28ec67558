import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { invalidate } from './invalidate';
import { useLegalEntityChoice } from './useLegalEntityChoice';
import { useRecordForm } from './useRecordForm';

test('a connection that fails after its screen was closed keeps its legal entity', async () => {
  fakeBackend(() => ({
    body: [
      { id: 'a', name: 'ООО «Север»' },
      { id: 'b', name: 'ИП Белов' },
    ],
  }));
  const open = () =>
    renderHookInApp(() => {
      const form = useRecordForm({
        record: ['bankConnection'],
        empty: { legalEntityId: '', label: '' },
      });
      return { form, choice: useLegalEntityChoice(form) };
    });
  const first = open();
  await waitFor(() => expect(first.result.current.choice.chosenId).toBe('a'));
  act(() => first.result.current.choice.choose('b'));
  const { until, release } = held();
  const refuse = () =>
    until.then(() => {
      throw new Error('Отказано');
    });
  const refused = expect(first.result.current.form.submit(refuse)).rejects.toThrow('Отказано');
  first.unmount();
  await release();
  await refused;

  const second = open();
  await waitFor(() => expect(second.result.current.choice.chosenId).toBe('b'));
});

test('a chosen legal entity that a colleague deletes is not replaced by another one', async () => {
  let names = ['a', 'b'];
  fakeBackend(() => ({ body: names.map((id) => ({ id, name: id })) }));
  const { result } = renderHookInApp(() =>
    useLegalEntityChoice(useRecordForm({ record: null, empty: { legalEntityId: '' } })),
  );
  await waitFor(() => expect(result.current.chosenId).toBe('a'));
  act(() => result.current.choose('b'));
  names = ['a'];
  await act(() => invalidate('legalEntity'));
  await waitFor(() => expect(result.current.options).toHaveLength(1));
  expect(result.current.chosenId).toBe('');
});

import { held } from '@test/held';
import { act, renderHook } from '@testing-library/react-native';
import { resetSessionStores } from '@/session/sessionStore';
import { useNextChoices } from './useNextChoices';
import { useFormValue, useRecordForm } from './useRecordForm';

afterEach(resetSessionStores);

test.each([
  { how: 'is created', send: async () => {}, person: 'boris' },
  { how: 'fails', send: () => Promise.reject(new Error()), person: 'anna' },
])(
  'who was tapped while the last entry was being added, when that $how',
  async ({ send, person }) => {
    const { result } = renderHook(() => {
      const form = useRecordForm({ record: ['payrollEntry'], empty: { person: '', comment: '' } });
      const choices = useNextChoices(form);
      return { form, choices, shown: useFormValue(choices, 'person') };
    });
    act(() => result.current.choices.set({ person: 'anna' }));
    const answer = held();
    const sent: string[] = [];
    const submit = (until: () => Promise<void>) =>
      result.current.form.submit(
        (entry) => {
          sent.push(entry.person);
          return until();
        },
        { clear: ['comment'] },
      );
    let adding = Promise.resolve();
    act(() => {
      adding = submit(() => answer.until.then(send)).catch(() => {});
    });
    expect(result.current.shown).toBe('anna');
    act(() => result.current.choices.set({ person: 'boris' }));
    expect(result.current.shown).toBe('boris');
    await answer.release();
    await act(() => adding);
    expect(result.current.shown).toBe(person);
    await act(() => submit(async () => {}));
    expect(sent).toEqual(['anna', person]);
    // Nobody was tapped: the same entry isn't offered again.
    expect(result.current.form.isSpent()).toBe(true);
  },
);

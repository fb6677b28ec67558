import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { RuleFormFieldsMobile } from './RuleFormFieldsMobile';
import { useCategorizationRules } from './useCategorizationRules';

let rules: ReturnType<typeof useCategorizationRules>;

function NewRule() {
  rules = useCategorizationRules(true);
  return <RuleFormFieldsMobile isNew form={rules.newRule} disabled={false} {...rules} />;
}

test('a deleted legal entity stays refused after another choice was made', async () => {
  let entities = [{ id: 'gone', name: 'ООО «Юг»' }];
  const calls = fakeBackend(({ path }) => {
    if (path.includes('/legal-entities')) return { body: entities };
    const isExpense = path.includes('type=expense');
    return { body: isExpense ? [{ id: 'rent', name: 'Аренда', type: 'expense' }] : [] };
  });
  renderInApp(<NewRule />);
  await waitFor(() => expect(rules.isLoading).toBe(false));
  fireEvent.press(screen.getByText('Все юрлица'));
  fireEvent.press(await screen.findByText('ООО «Юг»'));
  act(() => rules.newRule.set({ matchSubstring: 'аренда' }));
  entities = [];
  await act(() => refresh(['legalEntities']));
  await screen.findByText('Больше нет в списке');
  fireEvent.press(screen.getByText('Выберите статью'));
  fireEvent.press(await screen.findByText('Аренда'));
  await act(() => expect(rules.createM.mutateAsync()).rejects.toThrow('«ООО «Юг»» больше нет'));
  expect(calls.some(({ method }) => method === 'POST')).toBe(false);
});

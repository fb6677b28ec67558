import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { PresentationDetailWizard } from './PresentationDetailWizard';

test('nothing can be typed over a brief that has not loaded', async () => {
  const loading = held();
  fakeBackend(async () => {
    await loading.until;
    return { body: { id: 'p', title: 'Дом', status: 'draft', brief: { goal: 'Договор' } } };
  });
  renderInApp(
    <PresentationDetailWizard
      canWrite
      presentationId="p"
      onDuplicated={() => {}}
      onClose={() => {}}
    />,
  );
  await screen.findByText('1. Бриф');
  expect(screen.queryByLabelText('Цель *')).toBeNull();
  await loading.release();
  expect((await screen.findByLabelText('Цель *')).props.value).toBe('Договор');
});

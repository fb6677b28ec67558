import { fakeBackend } from '@test/fakeBackend';
import { press } from '@test/gestures';
import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { AppText } from '@/components/display/AppText';
import { useFormSelector } from '@/data/useRecordForm';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { CardPositionField } from './CardPositionField';
import { useEmployeeCardForm } from './useEmployeeCardForm';

const OWNER = { currentCompanyId: 'c', companies: [{ id: 'c', roleInCompany: 'owner' }] };

function Position() {
  const s = usePeopleDirectory(true);
  const { cardForm } = useEmployeeCardForm(s, 'anna');
  const position = useFormSelector(cardForm, (values) => values.newEmployeePosition);
  return (
    <>
      <AppText>Будет сохранено: {position}</AppText>
      <CardPositionField s={s} form={cardForm} disabled={false} />
    </>
  );
}

it('forgets the title of a position that was only looked at', async () => {
  fakeBackend(({ path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (path.endsWith('/employee-profiles'))
      return { body: [{ userId: 'anna', position: 'Прораб' }] };
    return { body: path.endsWith('/staffing-units') ? [{ id: 'a', title: 'Сметчик' }] : [] };
  });
  renderInApp(<Position />);
  await screen.findByText('Будет сохранено: Прораб');
  press('Из штатки');
  await screen.findByText('Сметчик (своб.)');
  press('Сметчик (своб.)');
  await screen.findByText('Будет сохранено: Сметчик');
  press('— должность');
  await screen.findByText('Будет сохранено: Прораб');
});

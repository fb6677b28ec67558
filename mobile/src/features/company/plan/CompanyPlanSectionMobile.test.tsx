import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import type { AuthProfile } from '@/session/useAuthProfile';
import { CompanyPlanSectionMobile } from './CompanyPlanSectionMobile';

test("a legal entity's plan doesn't look like the company's when the list fails", async () => {
  fakeBackend(({ path }) => (path.endsWith('/legal-entities') ? { status: 500 } : { body: null }));
  const profile = { isManagerOrAbove: true, defaultLegalEntityId: 'le-7' } as AuthProfile;
  renderInApp(<CompanyPlanSectionMobile profile={profile} />);
  await screen.findByRole('button', { name: 'Юрлицо (план): le-7' });
});

import { DEMO_PEOPLE, signedInStorage, signIn } from '../session.ts';
import { Phone } from './Phone.ts';
import { labelOf } from './views.ts';

/** The browser hears of touches in another way, so only the phone's renderer can show this. */
export async function checkDoubleTap(
  options: Pick<ConstructorParameters<typeof Phone>[0], 'bundle' | 'onFault'>,
  backendUrl: string,
) {
  const tokens = await signIn(backendUrl, DEMO_PEOPLE.owner);
  const phone = new Phone({
    ...options,
    apiBaseUrl: `${backendUrl}/api`,
    storage: new Map(Object.entries(signedInStorage(tokens, { name: 'tasks' }))),
  });
  const touches = async (label: string, at: number) => {
    const find = () =>
      phone.visible().views.find((view) => view.props.focusable && labelOf(view) === label);
    for (let tries = 0; tries < 20 && !find(); tries++) await phone.settle(200);
    const control = find();
    if (control) await phone.touch(control, 200, 500, at);
    else options.onFault(`There is no "${label}" to touch`);
  };
  await touches('Приоритет: Нормальный', 1000);
  await touches('Срочный', 1250);
  if (!phone.visible().modal) options.onFault('A double tap chooses from the list that it opens');
  await touches('Высокий', 2000);
  if (phone.visible().modal) options.onFault('A finger can’t choose from a list');
  phone.switchOff();
}

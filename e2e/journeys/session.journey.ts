import { journey } from '../journey.ts';

journey('shows the start screen to who is signed in', async (user) => {
  await user.open();
  await user.sees('AI Tavrix');
  await user.takesPicture('start');
});

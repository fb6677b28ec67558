import { journey } from '../journey.ts';
import type { User } from '../user.ts';

const GONE = '00000000-0000-4000-8000-000000000000';

/** Each link is followed from the bell of a running app, over what the one before has opened. */
async function follows(user: User, links: [payload: object, shown: string | RegExp][]) {
  await user.open();
  for (const [index, [payload, shown]] of links.entries()) {
    const title = `Ссылка ${index}`;
    const notice = { id: title, title, payload, createdAt: new Date().toISOString() };
    await user.network.rewrite('GET /notifications', () => [notice]);
    await user.taps(user.control('Уведомления').first());
    await user.taps(new RegExp(title));
    await user.sees(shown);
    const back = user.page.locator('[aria-modal="true"]').getByLabel(/^(Назад|Закрыть)$/);
    if (await back.first().isVisible()) await user.taps(back.first());
  }
}

journey('says so when a link leads to a record that is gone', async ({ user }) => {
  await follows(user, [
    [{ href: `/app/tasks/${GONE}` }, 'Запись не найдена.'],
    [{ href: `/app/deals?dealId=${GONE}` }, /^Сделка удалена или не вошла в список/],
    [{ href: `/app/deals?counterpartyId=${GONE}` }, 'Выбран'],
    [{ href: `/app/projects/${GONE}` }, 'Запись не найдена.'],
    [{ entityType: 'crm_contact', entityId: GONE }, 'Контакт не найден.'],
    [{ entityType: 'document', entityId: GONE }, 'Запись не найдена.'],
    [{ href: `/app/people?editEmployee=${GONE}` }, 'Сотрудник не найден.'],
  ]);
});

journey('says so when a record that is open has been deleted', async ({ user }) => {
  const project = await user.api<{ id: string }>('POST', '/projects', { name: 'Баня' });
  await user.opensModule('projects', { openProjectId: project.id });
  await user.sees('Сводка проекта');
  await user.api('DELETE', `/projects/${project.id}`);
  await user.returns();
  await user.sees('Запись не найдена.');
  await user.seesNo('Сводка проекта');

  const estimate = await user.api<{ id: string }>('POST', '/documents', { title: 'Смета' });
  await user.opensModule('documents', { highlightDocId: estimate.id });
  await user.sees(/ · Черновик$/);
  await user.api('DELETE', `/documents/${estimate.id}`);
  await user.returns();
  await user.sees('Запись не найдена.');
});

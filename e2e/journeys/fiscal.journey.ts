import assert from 'node:assert/strict';
import { journey } from '../journey.ts';

journey('adds a cash register and follows its receipt to «Деньги»', async ({ user }) => {
  const [legalEntity] = await user.api<{ id: string }[]>('GET', '/companies/legal-entities');
  await user.api('POST', '/money/accounts', {
    name: 'Касса',
    type: 'cash',
    legalEntityId: legalEntity?.id,
  });
  await user.api('POST', '/companies/legal-entities', { name: 'ИП Белов' });
  await user.opensModule('fiscal');
  await user.sees('Подключений пока нет.');
  // The filter by another legal entity must not hide what is added.
  await user.taps(/^Фильтр по юрлицу/);
  await user.taps('ИП Белов');
  await user.taps(/^Юрлицо:/);
  await user.taps('ООО «Север»');
  await user.taps(/^Провайдер кассы/);
  await user.taps('Другой (ввести вручную)');
  await user.types(/^Код провайдера/, ' My_OFD ');
  await user.types('Идентификатор компании у провайдера', 'shop-1');
  await user.types('Текущий ключ доступа', ' first-key ');
  await user.taps('Добавить подключение');
  await user.sees('my_ofd / shop-1');

  const webhook = { provider: 'my_ofd', providerCompanyRef: 'shop-1', amount: '4850' };
  await user.api('POST', '/dev/incoming-receipt', { ...webhook, key: 'first-key' });
  await user.api('POST', '/dev/incoming-receipt', { ...webhook, key: 'forged' });
  await user.taps('Обновить ключ');
  await user.sees('Введите новый ключ');
  await user.types('Новый ключ', 'second-key');
  await user.taps('Обновить ключ');
  await user.sees(/следующий=true/);

  await user.taps('Webhook');
  await user.sees('invalid_signature');
  await user.taps('Чеки');
  await user.sees('4850.00 RUB');
  // Another sale, while the journal is being read.
  await user.taps('Webhook');
  await user.api('POST', '/dev/incoming-receipt', { ...webhook, amount: '150', key: 'second-key' });
  await user.taps('Чеки');
  await user.sees('150.00 RUB');
  await user.taps(user.control('Открыть в «Деньги»').first());
  await user.sees(/^5\s000\s₽$/);
});

journey(
  'a register that was switched off shows so when the list can’t be read again',
  async ({ user }) => {
    const [legalEntity] = await user.api<{ id: string }[]>('GET', '/companies/legal-entities');
    await user.api('POST', '/fiscal/connections', {
      legalEntityId: legalEntity?.id,
      provider: 'atol',
      providerCompanyRef: 'shop-1',
      activeKey: 'first-key',
      status: 'active',
    });
    await user.opensModule('fiscal');
    await user.sees(/Статус=active/);
    await user.network.fail(/^GET \/fiscal\/connections/);
    await user.taps('Отключить');
    await user.sees(/Статус=disabled/, 'Не удалось обновить список');
    const [stored] = await user.api<{ status: string }[]>('GET', '/fiscal/connections');
    assert.equal(stored?.status, 'disabled');
  },
);

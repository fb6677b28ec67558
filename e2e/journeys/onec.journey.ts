import assert from 'node:assert/strict';
import { journey } from '../journey.ts';
import { eventually } from '../user.ts';

const FIELD = 'Файл обмена CommerceML…';
const XML = '<КоммерческаяИнформация></КоммерческаяИнформация>';

journey('uploads a large 1C file whole, shows its beginning and synchronizes it', async (user) => {
  await user.opensModule('onec');
  await user.types(FIELD, 'не разметка');
  await user.taps('Загрузить и проверить');
  await user.sees('Введите корректный XML');

  const goods = Array.from(
    { length: 2000 },
    (_, n) => `<Товар><Ид>${n}</Ид><Наименование>Плитка ${n}</Наименование></Товар>`,
  );
  const xml = `<КоммерческаяИнформация>${goods.join('\n')}</КоммерческаяИнформация>`;
  const file = { name: 'Каталог.xml', mimeType: 'text/xml', buffer: Buffer.from(xml) };
  await user.picksFiles('Выбрать XML-файл', file);
  await user.sees(/^Каталог\.xml \(\d+ KB\)$/, /^Показано начало файла/);
  const shown = await user.field(FIELD).inputValue();
  assert.ok(xml.startsWith(shown) && shown.length < xml.length / 5);

  await user.taps('Загрузить файл и проверить');
  await user.taps(user.control('Обновить изменения'));
  await user.sees('Синхронизация поставлена в очередь', /^Последняя синхронизация: /);
  // The run ends after its request has returned.
  await user.sees(/^Последняя синхронизация: .*успешно/i);
  await user.taps('История');
  await user.sees('Применен', 'Товаров: 2000 • Офферов: 0');
});

journey('an upload is sent once, and its sync waits for it', async (user) => {
  const upload = await user.network.hold('POST /integrations/1c/upload');
  await user.opensModule('onec');
  await user.doubleTaps('Загрузить и проверить');
  await upload.arrived;
  await user.sees('Загрузка…');
  upload.release();
  await user.taps(user.control('Обновить изменения'));
  await user.sees('Синхронизация поставлена в очередь');
  const batches = () => user.api<unknown[]>('GET', '/integrations/1c/batches');
  assert.equal((await batches()).length, 1);

  const restore = await user.network.fail('POST /integrations/1c/upload', 'lost');
  await user.taps('Загрузить и проверить');
  await user.sees(/действие уже выполнено/);
  restore();
  await user.taps('Загрузить и проверить');
  await user.sees('Загрузить ещё раз?');
  await user.taps('Отмена');
  assert.equal((await batches()).length, 2);
  // The new upload may be missing, and then it would be the one before.
  await user.taps(user.control('Обновить изменения'));
  await user.sees('Синхронизировать прошлую загрузку?');
});

journey('synchronizes the file that a colleague has just uploaded', async (user) => {
  const accountant = await user.colleague('admin');
  const uploads = (name: string) => {
    const xml = `<КоммерческаяИнформация><Товар><Ид>1</Ид><Наименование>${name}</Наименование></Товар></КоммерческаяИнформация>`;
    return accountant.api('POST', '/integrations/1c/upload', { sourceName: `${name}.xml`, xml });
  };
  await uploads('Плитка');
  await user.opensModule('onec');
  await user.control('Обновить изменения').and(user.page.locator(':enabled')).waitFor();
  await uploads('Плитка белая');
  const synchronizes = async (name: string) => {
    await user.taps(user.control('Обновить изменения'));
    await eventually(async () => {
      const products = await user.api<{ name: string }[]>('GET', '/inventory/products');
      assert.ok(products.some((product) => product.name === name));
    });
  };
  await synchronizes('Плитка белая');
  // The user's own upload goes first, but only once, whoever has synchronized it.
  const batches = () =>
    user.api<{ id: string; status: string }[]>('GET', '/integrations/1c/batches');
  const uploadsOwn = async (count: number) => {
    await user.taps('Загрузить и проверить');
    return eventually(async () => {
      const all = await batches();
      assert.equal(all.length, count);
      return all[0]?.id;
    });
  };
  await uploadsOwn(3);
  await uploads('Плитка серая');
  await synchronizes('Товар из 1С');
  await synchronizes('Плитка серая');
  const batchId = await uploadsOwn(5);
  await accountant.api('POST', '/integrations/1c/sync', { batchId, mode: 'delta' });
  await eventually(async () => assert.equal((await batches())[0]?.status, 'applied'));
  await uploads('Плитка синяя');
  await synchronizes('Плитка синяя');
});

journey('a typed exchange file is not lost with its screen unasked', async (user) => {
  await user.opensModule('onec');
  await user.types(FIELD, XML);
  await user.tapsTab('Дашборд');
  await user.taps('Остаться');
  const restore = await user.network.fail('POST /integrations/1c/upload', 'offline');
  const upload = await user.network.hold('POST /integrations/1c/upload');
  await user.taps('Загрузить и проверить');
  await upload.arrived;
  await user.tapsTab('Дашборд');
  await user.heading('Дашборд').waitFor();
  upload.release();
  await user.sees(/^Предыдущее действие: Нет ответа от сервера/);
  await user.tapsPush({ href: '/app/onec' });
  assert.equal(await user.field(FIELD).inputValue(), XML);
  restore();
  await user.taps('Дашборд');
  await user.taps('Остаться');
  await user.taps('Загрузить и проверить');
  await user.taps('Загрузить');
  await user.control('Загрузить и проверить').waitFor();
  await user.tapsTab('Дашборд');
  await user.heading('Дашборд').waitFor();

  await user.tapsPush({ href: '/app/onec' });
  await user.types(FIELD, XML);
  const again = await user.network.hold('POST /integrations/1c/upload');
  await user.taps('Загрузить и проверить');
  await again.arrived;
  await user.taps('Дашборд');
  await user.heading('Дашборд').waitFor();
  await user.tapsPush({ href: '/app/onec' });
  await user.sees('Загрузка…');
  await user.network.delay('GET /integrations/1c/batches', 1500);
  const syncs = await user.network.record('POST /integrations/1c/sync');
  again.release();
  await user.control('Загрузить и проверить').waitFor();
  // Not the upload before, which still leads the history here.
  await user.taps(user.control('Обновить изменения'));
  await user.sees('Синхронизация поставлена в очередь');
  const [newest] = await user.api<{ id: string }[]>('GET', '/integrations/1c/batches');
  assert.equal(syncs[0]?.postDataJSON().batchId, newest?.id);
  await user.taps('Дашборд');
  await user.heading('Дашборд').waitFor();
});

import assert from 'node:assert/strict';
import { journey } from '../journey.ts';
import { eventually } from '../user.ts';

const FIELD = 'Файл обмена CommerceML…';
const XML = '<КоммерческаяИнформация></КоммерческаяИнформация>';

journey(
  'uploads a large 1C file whole, shows its beginning and synchronizes it',
  async ({ user }) => {
    await user.opensModule('onec');
    await user.types(FIELD, 'не разметка');
    const upload = user.control('Загрузить и проверить');
    const place = await upload.boundingBox();
    await user.taps(upload);
    await user.sees('Введите корректный XML');
    assert.deepEqual(await upload.boundingBox(), place);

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
    await eventually(async () => {
      const [run] = await user.api<{ status: string }[]>('GET', '/integration/sync/runs');
      assert.equal(run?.status, 'succeeded');
    });
    // The screen reads the runs when it opens, and after a request of its own.
    await user.opensModule('onec');
    await user.sees(/^Последняя синхронизация: .*успешно/i);
    await user.taps('История');
    await user.sees('Применен', 'Товаров: 2000 • Офферов: 0');
  },
);

journey('an upload is sent once, and its sync waits for it', async ({ user }) => {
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
});

journey('a typed exchange file is asked about until it is uploaded', async ({ user }) => {
  await user.opensModule('onec');
  await user.types(FIELD, XML);
  await user.tapsTab('Дашборд');
  await user.taps('Остаться');
  assert.equal(await user.field(FIELD).inputValue(), XML);
  await user.taps('История');
  await user.tapsTab('Дашборд');
  await user.taps('Не сохранять');
  await user.heading('Дашборд').waitFor();
  await user.opensModule('onec');
  await user.taps('Загрузка');
  await user.types(FIELD, XML);
  const upload = await user.network.hold('POST /integrations/1c/upload');
  await user.taps('Загрузить и проверить');
  await upload.arrived;
  upload.release();
  await user.control('Загрузить и проверить').waitFor();
  await user.tapsTab('Дашборд');
  await user.heading('Дашборд').waitFor();
});

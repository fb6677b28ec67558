import type { Demo } from '../../core/demoCompany';
import { known } from '../../core/store';
import { daysFromNow } from '../../core/time';
import { crmContacts } from '../crm/records';
import { connectBot } from './bots';
import { COMPANY_PHONE, receiveCall, receiveMessage, threadMessages, threadOf } from './records';
import { addReview } from './reviews';
import { lines, telephonyPlans } from './telephony';

const CLIENT_CHAT = { channel: 'telegram', externalChatId: '418230771' } as const;

const CONVERSATION = [
  ['inbound', 'Добрый день! Когда привезут блоки на второй этаж?'],
  ['outbound', 'Здравствуйте! Машина будет в четверг до обеда.'],
  ['inbound', 'Хорошо. Мы хотим заехать в субботу, посмотреть.'],
  ['outbound', 'Конечно, прораб будет на объекте с десяти.'],
] as const;

export function seedDemo({ company }: Demo) {
  connectBot(company, 'telegram', 'stroydom_bot');
  connectBot(company, 'max', 'stroydom_bot');
  telephonyPlans
    .of(company)
    .insert({ status: 'active', recordingEnabled: true, recordingRetentionMonths: 12 });
  lines.of(company).insert({ e164: COMPANY_PHONE, isDefault: true, createdAt: daysFromNow(-90) });

  const client = known(crmContacts.of(company).find('name', 'Михаил Ковалёв'));
  const thread = threadOf(company, {
    ...CLIENT_CHAT,
    externalDisplayName: client.name,
    externalUsername: 'm_kovalev',
    crmContactId: client.id,
  });
  for (const [index, [direction, body]] of CONVERSATION.entries()) {
    const createdAt = daysFromNow(-2, `12:${10 + index * 7}`);
    threadMessages
      .of(company)
      .insert({ threadId: thread.id, direction, body, deliveryStatus: 'sent', createdAt });
  }
  receiveMessage(
    company,
    CLIENT_CHAT,
    'Пришлите, пожалуйста, фото перекрытия.',
    daysFromNow(-1, '18:05'),
  );

  receiveMessage(
    company,
    { channel: 'telegram', externalChatId: '592014388', externalDisplayName: 'Андрей Мельников' },
    'Здравствуйте! Сколько стоит баня 6×4 под ключ?',
    daysFromNow(-1, '14:30'),
  );
  receiveMessage(
    company,
    { channel: 'max', externalChatId: '77120945', externalDisplayName: 'Татьяна' },
    'Делаете ли вы ремонт в новостройках? Квартира 62 м².',
    daysFromNow(-1, '19:12'),
  );

  receiveCall(company, {
    from: client.phone ?? '',
    durationSec: 214,
    transcriptText:
      'Клиент: Мы решили брать мягкую кровлю. Менеджер: Понял, пересчитаем смету и пришлём до пятницы.',
    createdAt: daysFromNow(-4, '15:20'),
  });
  receiveCall(company, {
    from: '+7 925 704-11-58',
    durationSec: 96,
    transcriptText:
      'Клиент: Нужен забор, сорок метров. Менеджер: Замерщик может приехать во вторник.',
    createdAt: daysFromNow(-2, '11:48'),
  });
  receiveCall(company, {
    from: '+7 968 233-90-47',
    durationSec: 0,
    createdAt: daysFromNow(-1, '20:31'),
  });
  addReview(company, client.id);
}

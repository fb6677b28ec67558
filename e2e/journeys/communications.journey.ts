import assert from 'node:assert/strict';
import { journey } from '../journey.ts';
import type { User } from '../user.ts';

const MAILBOX = {
  smtpHost: 'smtp.example.ru',
  imapHost: 'imap.example.ru',
  fromEmail: 'office@example.ru',
  smtpPassword: 'пароль-ящика',
};

async function opensSettings(user: User, section: RegExp) {
  await user.opensModule('company');
  await user.taps(section);
}

async function confirms(user: User, text: string | RegExp) {
  await user.sees(text);
  await user.taps('OK');
}

journey("saves and tests the company's mailbox", async (user) => {
  await opensSettings(user, /^Почта/);
  await user.sees(/Укажите SMTP компании/);
  await user.types('SMTP host', MAILBOX.smtpHost);
  await user.types('Пароль', MAILBOX.smtpPassword);
  await user.types('From email', MAILBOX.fromEmail);
  await user.taps('Сохранить');
  await confirms(user, 'Настройки почты сохранены');
  await user.sees('SMTP настроен (office@example.ru)');
  assert.equal(await user.field('Пароль (оставьте пустым)').inputValue(), '');
  await user.taps('Тест SMTP');
  await user.sees(`Тестовое письмо отправлено на ${user.email}`);
});

journey('connects and disconnects a bot', async (user) => {
  await opensSettings(user, /^Telegram/);
  await user.types('Токен бота от @BotFather', '1234567890:demo');
  await user.taps('Подключить');
  await confirms(user, 'Telegram-бот подключён');
  await user.sees('Статус: active · webhook: ok · бот: @company_bot');
  await user.taps('Отключить');
  await user.sees('Бот перестанет принимать сообщения.');
  await user.taps('Отключить');
  await confirms(user, 'Telegram отключён');
  await user.sees('Telegram ещё не подключён.');
});

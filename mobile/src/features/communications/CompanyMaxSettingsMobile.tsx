import { connectMax, disconnectMax, fetchMaxConnection, testMaxConnection } from '@/api/commApi';
import { type Bot, BotSettingsSection } from './settings/BotSettingsSection';

const MAX_BOT: Bot = {
  channel: 'max',
  intro:
    'Свой бот компании в MAX (BYO). Токен хранится зашифрованно. Webhook: HTTPS :443, заголовок X-Max-Bot-Api-Secret.',
  tokenPlaceholder: 'Токен бота из кабинета MAX',
  fetchConnection: fetchMaxConnection,
  connect: connectMax,
  test: testMaxConnection,
  disconnect: disconnectMax,
};

export const CompanyMaxSettingsMobile = () => <BotSettingsSection bot={MAX_BOT} />;

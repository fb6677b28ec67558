import type { QueueHealth } from '@/api/integrations';

const line = (tone: 'success' | 'warning' | 'error', text: string) => ({ tone, text });

export function queueHealthLine(health: QueueHealth | null | undefined, hasFailed: boolean) {
  if (hasFailed) {
    return line(
      'error',
      'Не удалось проверить состояние фоновой синхронизации. Попробуйте обновить позже.',
    );
  }
  if (health?.error) {
    return line(
      'error',
      'Фоновая синхронизация сейчас недоступна. Можно выполнить загрузку вручную кнопкой «Провести сейчас».',
    );
  }
  if (health?.enabled !== true) {
    return line(
      'warning',
      'Автоматическая синхронизация сейчас выключена. Используйте кнопку «Провести сейчас».',
    );
  }
  if (!health.worker?.configured) {
    return line(
      'warning',
      'Фоновая синхронизация включена, но работает нестабильно. Если данные нужны сейчас, используйте «Провести сейчас».',
    );
  }
  if (health.worker.ready !== true) {
    return line(
      'warning',
      'Фоновая синхронизация временно недоступна. Вы можете загрузить операции вручную.',
    );
  }
  return line('success', 'Автоматическая синхронизация включена и работает.');
}

import type { MiddlewareHandler } from 'hono';
import { getCookie } from 'hono/cookie';
import { operationDateOf, operations } from './areas/money/records';
import { localDay } from './core/time';
import { TIME_ZONE_COOKIE } from './core/webApp';
import { seedDemo } from './demo';

/**
 * Seeds the demo company at the first request and keeps its "today" that of the person who looks:
 * their browser may be in another time zone than this machine, or come back after midnight.
 */
export function demoOfToday(): MiddlewareHandler {
  let demo: ReturnType<typeof openDemo> | undefined;
  return async (c, next) => {
    const timeZone = getCookie(c, TIME_ZONE_COOKIE);
    if (timeZone && isTimeZone(timeZone)) process.env.TZ = timeZone;
    demo ??= openDemo();
    (await demo).beginDay();
    await next();
  };
}

async function openDemo() {
  const { company } = await seedDemo();
  const table = operations.of(company);
  let day = localDay();
  const atTheTill = table.all().filter(({ cashShiftId }) => cashShiftId);
  return {
    /** The money screen starts with today, so the till has the same payments every day. */
    beginDay() {
      if (localDay() <= day) return;
      day = localDay();
      for (const { id, createdAt: _, updatedAt: __, ...payment } of atTheTill) {
        if (table.get(id)) table.insert({ ...payment, operationDate: operationDateOf(day) });
      }
    },
  };
}

function isTimeZone(name: string) {
  try {
    return Boolean(new Intl.DateTimeFormat('ru', { timeZone: name }));
  } catch {
    return false;
  }
}

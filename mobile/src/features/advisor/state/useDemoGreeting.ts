import { useEffect, useState } from 'react';
import type { AdvisorMessage } from '@/api/advisorApi';

export const LOCAL_DEMO_GREETING_ID = '__local_demo_greeting__';
const ADVISOR_DEMO_GREETING = 'Привет! Я AI Tavrix. Спросите меня что угодно про бизнес.';

/** In a demo company the advisor speaks first, after a moment. The server never sees this message. */
export function useDemoGreeting(isWanted: boolean) {
  const [greeting, setGreeting] = useState<AdvisorMessage | null>(null);
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(
      () =>
        setGreeting({
          id: LOCAL_DEMO_GREETING_ID,
          role: 'assistant',
          content: ADVISOR_DEMO_GREETING,
          createdAt: new Date().toISOString(),
        }),
      3000,
    );
    return () => {
      clearTimeout(timer);
      setGreeting(null);
    };
  }, [isWanted]);
  return isWanted ? greeting : null;
}

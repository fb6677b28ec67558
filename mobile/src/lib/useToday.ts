import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { formatLocalYmd } from '@/format/localDate';

const today = () => formatLocalYmd(new Date());
const hour = () => new Date().getHours();

function subscribe(changed: () => void) {
  const minutes = setInterval(changed, 60_000);
  const returns = AppState.addEventListener('change', changed);
  return () => {
    clearInterval(minutes);
    returns.remove();
  };
}

/** The local day, YYYY-MM-DD. A screen that stays open over midnight goes on with the next one. */
export const useToday = () => useSyncExternalStore(subscribe, today);

/** The local hour, 0 to 23. */
export const useHour = () => useSyncExternalStore(subscribe, hour);

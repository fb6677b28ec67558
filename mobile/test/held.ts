import { act } from '@testing-library/react-native';

/** Keeps a fake response waiting: it awaits `until`, and the test awaits `release()`. */
export function held() {
  let resolveUntil = () => {};
  const until = new Promise<void>((resolve) => {
    resolveUntil = resolve;
  });
  return { until, release: () => act(async () => resolveUntil()) };
}

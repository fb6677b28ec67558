const AT_ONCE = 5;

/**
 * Makes one request per item and gives the results in the items' order. Hundreds at once would
 * block every other request of the app. It stops at the first failure and when `signal` aborts.
 */
export async function fewAtATime<Item, Result>(
  items: readonly Item[],
  load: (item: Item) => Promise<Result>,
  signal: AbortSignal,
): Promise<Result[]> {
  const results: Result[] = [];
  const waiting = items.map((item, index) => ({ item, index }));
  const work = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      if (signal.aborted) throw new Error('Загрузка отменена');
      results[next.index] = await load(next.item);
    }
  };
  try {
    await Promise.all(Array.from({ length: AT_ONCE }, work));
  } finally {
    waiting.length = 0;
  }
  return results;
}

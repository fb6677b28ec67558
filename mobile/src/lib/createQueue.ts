/** Runs jobs one after another. A failed job rejects for its own caller and doesn't stop the next. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(job: () => T | Promise<T>): Promise<T> => {
    const turn = last.then(job);
    last = turn.catch(() => undefined);
    return turn;
  };
}

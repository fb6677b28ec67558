/** Seeded, so that the large company is the same at every start. */
export function createRandom() {
  let state = 20_260_601;
  const roll = () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
  return {
    below: (limit: number) => Math.floor(roll() * limit),
    chance: (share: number) => roll() < share,
    oneOf: <T>(list: readonly T[]): T => {
      const found = list[Math.floor(roll() * list.length)];
      if (found === undefined) throw new Error('Nothing to choose from');
      return found;
    },
  };
}

export type Random = ReturnType<typeof createRandom>;

/** The n-th combination of one word from each list; they repeat only when all are used up. */
export function combination<T extends readonly (readonly string[])[]>(n: number, ...lists: T) {
  let rest = n;
  return lists.map((list) => {
    const word = list[rest % list.length] ?? '';
    rest = Math.floor(rest / list.length);
    return word;
  });
}

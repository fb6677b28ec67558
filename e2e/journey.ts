import type { User } from './user.ts';

export type Journey = {
  title: string;
  /** Set by the runner when it reads the file. */
  file: string;
  seconds: number;
  run: (user: User) => Promise<void>;
};

export const journeys: Journey[] = [];

/**
 * What a user does, told from the sign-in on. `user` owns a company that nobody else uses. Each step
 * gives up by itself, so `seconds` only has to be enough for all of them on a busy machine.
 */
export function journey(title: string, run: Journey['run'], { seconds = 180 } = {}) {
  journeys.push({ title, file: '', seconds, run });
}

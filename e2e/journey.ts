import type { User } from './user.ts';

export type Journey = {
  title: string;
  /** Set by the runner when it reads the file. */
  file: string;
  seconds: number;
  run: (user: User) => Promise<void>;
};

export const journeys: Journey[] = [];

/** What a user does, told from the sign-in on. `user` owns a company that nobody else uses. */
export function journey(title: string, run: Journey['run'], { seconds = 90 } = {}) {
  journeys.push({ title, file: '', seconds, run });
}

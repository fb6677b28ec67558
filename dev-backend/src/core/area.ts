import type { Hono } from 'hono';
import type { CompanySeed } from './accounts';
import type { Demo } from './demoCompany';
import type { Env } from './http';

// biome-ignore lint/suspicious/noExplicitAny: the schema of a router is of no interest here.
type Routes = Hono<Env, any, any>;

export type Area = {
  /** Resources and routers. Their order is free, a fixed path wins over `:id`. */
  routes?: Routes[];
  /** Routes that need no session. */
  open?: Routes[];
  /** Errors of this area's routes are sent as plain text instead of `{message}`. */
  plainTextErrors?: boolean;
  /** What every new company starts with. */
  seedCompany?: CompanySeed;
  /** What the demo company has on top. */
  seedDemo?: (demo: Demo) => void;
};

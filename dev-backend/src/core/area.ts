import type { Hono } from 'hono';
import type { Demo } from '../demo';
import type { CompanySeed } from './accounts';
import type { Env } from './http';

// biome-ignore lint/suspicious/noExplicitAny: the schema of a router is of no interest here.
type Routes = Hono<Env, any, any>;

export type Area = {
  /** Table rows (`resource`) and routers. Their order is free, a fixed path wins over `:id`. */
  routes?: Routes[];
  /** Routes that need no session. */
  open?: Routes[];
  /** What every new company starts with. */
  seedCompany?: CompanySeed;
  /** What the demo company has on top. */
  seedDemo?: (demo: Demo) => void;
};

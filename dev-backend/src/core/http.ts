import { type Context, Hono, type MiddlewareHandler } from 'hono';
import { createMiddleware } from 'hono/factory';
import {
  effectiveCanReadModule,
  effectiveCanWriteModule,
  type ModuleKey,
} from '../../../mobile/src/access/moduleAccess';
import { ApiError, badRequest, forbidden } from './errors';
import { authenticate, type Me } from './sessions';

export type Env = { Variables: { me: Me } };
export type Ctx = Context<Env>;

/** Routes of an area. `c.var.me` is the signed-in caller. */
export const router = () => new Hono<Env>();

export const requireSession = createMiddleware<Env>(async (c, next) => {
  const me = authenticate(c.req.header('Authorization')?.replace(/^Bearer /, '') ?? '');
  if (!me) throw new ApiError(401, 'Сеанс истёк. Войдите снова.');
  c.set('me', me);
  await next();
});

export const canRead = ({ member }: Me, ...modules: ModuleKey[]) =>
  modules.some((key) => effectiveCanReadModule(member.roleInCompany, member.moduleAccess, key));

export const canWrite = ({ member }: Me, ...modules: ModuleKey[]) =>
  modules.some((key) => effectiveCanWriteModule(member.roleInCompany, member.moduleAccess, key));

export const isOwnerOrAdmin = ({ member }: Me) =>
  member.roleInCompany === 'owner' || member.roleInCompany === 'admin';

export const isManagerOrAbove = (me: Me) =>
  isOwnerOrAdmin(me) || me.member.roleInCompany === 'manager';

const only = (allowed: (me: Me, method: string) => boolean): MiddlewareHandler<Env> =>
  createMiddleware<Env>(async (c, next) => {
    if (!allowed(c.var.me, c.req.method)) throw forbidden();
    await next();
  });

/** Reading for GET, writing for everything else; with several modules any one of them is enough. */
export const can = (...modules: ModuleKey[]) =>
  only((me, method) => (method === 'GET' ? canRead : canWrite)(me, ...modules));
/** For what is sent as a POST but changes nothing. */
export const canSee = (...modules: ModuleKey[]) => only((me) => canRead(me, ...modules));
export const adminsOnly = only(isOwnerOrAdmin);
export const managersOnly = only(isManagerOrAbove);

/** The JSON body, in the type that the app sends; an empty one counts as an empty object. */
export async function bodyOf<T extends object = Record<string, unknown>>(c: Context): Promise<T> {
  return JSON.parse((await c.req.text()) || '{}');
}

/** JSON has no NaN: a typed number that the app failed to read arrives as null. */
export function typedNumber(sent: unknown, refusal: string): number {
  if (typeof sent !== 'number') throw badRequest(refusal);
  return sent;
}

/** For bodies whose types matter: anything but a string counts as empty. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

export const done = (c: Context) => c.body(null, 204);

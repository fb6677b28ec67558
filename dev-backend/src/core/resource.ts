import type { ChronicleEntity } from '@/format/chronicleLabels';
import type { ModuleKey } from '../../../mobile/src/access/moduleAccess';
import { chronicle, summaryFields } from './chronicle';
import { badRequest, forbidden, notFound } from './errors';
import { bodyOf, type Ctx, canRead, canWrite, done, router } from './http';
import { newestFirst, type Order, pageOf } from './lists';
import type { Me } from './sessions';
import type { Collection, Stored } from './store';

type ParamOf<Path extends string> = Path extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${infer More}`
    ? Name | ParamOf<`/${More}`>
    : Rest
  : never;

type Operation = 'list' | 'get' | 'create' | 'update' | 'delete';

/** The request body: fields of the record, and whatever else was sent. */
type Sent<T> = Partial<T> & Record<string, unknown>;

type ResourceConfig<T extends object, Response, Path extends string> = {
  /** The list's path. Parameters are fields of the record: `/tasks/:taskId/messages`. */
  path: Path & (ParamOf<Path> extends keyof T ? unknown : never);
  /** Whose rights count; any one of several is enough, `null` leaves it to every member. */
  module: ModuleKey | readonly ModuleKey[] | null;
  /** Pickers all over the app read it: only writing needs the module. */
  readableByAll?: boolean;
  /** Whether a member without the module may still list with this query. */
  openList?: (query: Record<string, string>, me: Me) => boolean;
  /** Who may write beyond the module's rights: `isOwnerOrAdmin`, `isManagerOrAbove`. */
  writers?: (me: Me) => boolean;
  /** The `entityType` of its chronicle events, or `null` to log none. */
  entityType: ChronicleEntity | null;
  /** What the chronicle says of a record beyond its own name, amount and status. */
  summary?: (record: Stored<T>, me: Me) => object;
  /** `list`: a bare list. `page`: `{items, total}`. */
  listShape: 'list' | 'page';
  /** Fields that a query parameter of the same name filters by. */
  equal?: readonly (keyof T & string)[];
  /** Query parameters with a meaning of their own. */
  filters?: Record<string, (record: Stored<T>, value: string, me: Me) => boolean>;
  /** Whether a list holds the record, where that depends on the query as a whole. */
  listed?: (record: Stored<T>, query: Record<string, string>, me: Me) => boolean;
  /** Fields searched by the query's `q` or `search`. */
  search?: readonly (keyof T & string)[];
  /** Newest first when not given. */
  sort?: Order<Stored<T>>;
  /** Who may see which records; the others get a 404. */
  visible?: (record: Stored<T>, me: Me) => boolean;
  /** Turns the record into the response. Required unless the record already fits that type. */
  view?: (record: Stored<T>, me: Me) => Response;
  /** A PATCH replaces `payload` instead of merging into it. */
  replacePayload?: boolean;
  defaults?: (me: Me) => Partial<T>;
  /** Fields that can't be empty, with the error message for each. */
  required?: { [K in keyof T]?: string };
  /** Fields that clients can't write. */
  fixed?: readonly (keyof T & string)[];
  /** Validates or rewrites the patch; refuses by throwing an `ApiError`. */
  accept?: (patch: Sent<T>, me: Me, before: Stored<T> | null) => Partial<T>;
  /** Refuses a deletion by throwing an `ApiError`. */
  beforeDelete?: (record: Stored<T>, me: Me) => void;
  changed?: (record: Stored<T>, me: Me, how: 'created' | 'updated' | 'deleted') => void;
  /** `POST <record>/<action>` that sets fields. */
  actions?: Record<string, Partial<T> | ((record: Stored<T>, me: Me) => Partial<T>)>;
  only?: readonly Operation[];
} & (Stored<T> extends Response ? unknown : { view: unknown });

const isEmpty = (value: unknown) =>
  value === undefined || value === null || (typeof value === 'string' && value.trim() === '');

/** Names the app's API type of one record, which the responses are checked against. */
export const apiType = <Response>(): { response?: Response } => ({});

/** The REST routes of a collection. */
export const resource =
  <T extends object, Response>(records: Collection<T>, _apiType: { response?: Response }) =>
  // A second call, so that the config is checked against types that are already known.
  <Path extends string>(config: ResourceConfig<T, Response, Path>) => {
    const routes = router();
    const { entityType, replacePayload } = config;
    const path: string = config.path;
    const recordPath = `${path}/:id`;
    const modules = config.module === null ? null : ([config.module].flat() as ModuleKey[]);
    const parents = [...path.matchAll(/:(\w+)/g)].map((found) => found[1] as keyof T & string);
    const has = (operation: Operation) => !config.only || config.only.includes(operation);
    const view = (record: Stored<T>, me: Me): object => config.view?.(record, me) ?? record;

    const mayRead = ({ var: { me } }: Ctx) => {
      if (modules && !config.readableByAll && !canRead(me, ...modules)) throw forbidden();
    };
    const mayWrite = ({ var: { me } }: Ctx) => {
      const may = modules ? canWrite(me, ...modules) : me.member.roleInCompany !== 'viewer';
      if (!may || config.writers?.(me) === false) throw forbidden();
    };

    const underParents = (c: Ctx, record: Stored<T>) =>
      parents.every((field) => record[field] === c.req.param(field)) &&
      (config.visible?.(record, c.var.me) ?? true);

    const recordOf = (c: Ctx) => {
      const record = records.of(c.var.me.company).get(c.req.param('id'));
      if (!record || !underParents(c, record)) throw notFound();
      return record;
    };

    const logEvent = (c: Ctx, record: Stored<T>, how: 'created' | 'updated' | 'deleted') => {
      const fields = { ...summaryFields(record), ...config.summary?.(record, c.var.me) };
      if (entityType) chronicle(c.var.me, entityType, how, record.id, fields);
      config.changed?.(record, c.var.me, how);
    };

    const accepted = async (c: Ctx, before: Stored<T> | null) => {
      const patch = await bodyOf<Partial<T>>(c);
      for (const field of config.fixed ?? []) delete patch[field];
      for (const field of parents) patch[field] = c.req.param(field) as T[typeof field];
      for (const [field, message] of Object.entries(config.required ?? {})) {
        const given = Object.hasOwn(patch, field) || !before;
        if (given && isEmpty(patch[field as keyof T])) throw badRequest(message as string);
      }
      return config.accept?.(patch as Sent<T>, c.var.me, before) ?? patch;
    };

    const listOf = (c: Ctx) => {
      const { me } = c.var;
      const params = c.req.query();
      const words = (params.q ?? params.search ?? '').trim().toLowerCase();
      const tests: ((record: Stored<T>) => boolean)[] = [];
      const { listed } = config;
      if (listed) tests.push((record) => listed(record, params, me));
      if (parents.length > 0 || config.visible) tests.push((record) => underParents(c, record));
      for (const field of config.equal ?? []) {
        const value = params[field];
        if (value) tests.push((record) => String(record[field]) === value);
      }
      for (const [name, fits] of Object.entries(config.filters ?? {})) {
        const value = params[name];
        if (value) tests.push((record) => fits(record, value, me));
      }
      const searched = config.search;
      if (words && searched) {
        tests.push((record) =>
          searched.some((field) =>
            String(record[field] ?? '')
              .toLowerCase()
              .includes(words),
          ),
        );
      }
      return records
        .of(me.company)
        .all()
        .filter((record) => tests.every((test) => test(record)))
        .sort(config.sort ?? newestFirst);
    };

    if (has('list')) {
      routes.get(path, (c) => {
        if (!config.openList?.(c.req.query(), c.var.me)) mayRead(c);
        const found = listOf(c);
        const params = c.req.query('limit') ?? c.req.query('pageSize');
        if (config.listShape === 'list' && !params)
          return c.json(found.map((one) => view(one, c.var.me)));
        const page = pageOf(c, found);
        const items = page.items.map((record) => view(record, c.var.me));
        return c.json(config.listShape === 'list' ? items : { ...page, items });
      });
    }
    if (has('get')) {
      routes.get(recordPath, (c) => {
        mayRead(c);
        return c.json(view(recordOf(c), c.var.me));
      });
    }
    if (has('create')) {
      routes.post(path, async (c) => {
        mayWrite(c);
        const patch = await accepted(c, null);
        const given = Object.entries(patch).filter(([, value]) => value !== undefined);
        const { id: _, createdAt: __, updatedAt: ___, ...values } = Object.fromEntries(given);
        const record = records
          .of(c.var.me.company)
          .insert({ ...config.defaults?.(c.var.me), ...values } as T);
        logEvent(c, record, 'created');
        return c.json(view(record, c.var.me), 201);
      });
    }
    if (has('update')) {
      routes.patch(recordPath, async (c) => {
        mayWrite(c);
        const before = recordOf(c);
        const patch = await accepted(c, before);
        const record = records.of(c.var.me.company).update(before.id, patch, { replacePayload });
        logEvent(c, record, 'updated');
        return c.json(view(record, c.var.me));
      });
    }
    if (has('delete')) {
      routes.delete(recordPath, (c) => {
        mayWrite(c);
        const record = recordOf(c);
        config.beforeDelete?.(record, c.var.me);
        records.of(c.var.me.company).remove(record.id);
        logEvent(c, record, 'deleted');
        return done(c);
      });
    }
    for (const [action, fields] of Object.entries(config.actions ?? {})) {
      routes.post(`${recordPath}/${action}`, (c) => {
        mayWrite(c);
        const before = recordOf(c);
        const patch = typeof fields === 'function' ? fields(before, c.var.me) : fields;
        const record = records.of(c.var.me.company).update(before.id, patch);
        logEvent(c, record, 'updated');
        return c.json(view(record, c.var.me));
      });
    }
    return routes;
  };

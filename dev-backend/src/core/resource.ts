import type { ModuleKey } from '../../../mobile/src/access/moduleAccess';
import { chronicle, tellingFields } from './chronicle';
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

/** A body as it came: fields of the record, and whatever else was sent. */
type Sent<T> = Partial<T> & Record<string, unknown>;

export type Row<T extends object, Path extends string> = {
  /** Of the list. Parameters are fields of the record: `/tasks/:taskId/messages`. */
  path: Path & (ParamOf<Path> extends keyof T ? unknown : never);
  /** Whose rights count; any one of several is enough, `null` leaves it to every member. */
  module: ModuleKey | readonly ModuleKey[] | null;
  /** Pickers all over the app read it: only writing needs the module. */
  readableByAll?: boolean;
  /** Who may write beyond the module's rights: `isOwnerOrAdmin`, `isManagerOrAbove`. */
  writers?: (me: Me) => boolean;
  /** The word of the chronicle, or `null` for what is too small to be told. */
  entityType: string | null;
  /** `list`: a bare list. `page`: `{items, total}`. */
  answer: 'list' | 'page';
  /** Fields that the query may fix by their own name. */
  equal?: readonly (keyof T & string)[];
  /** Query parameters with a meaning of their own. */
  filters?: Record<string, (record: Stored<T>, value: string, me: Me) => boolean>;
  /** Whether a list holds the record, where that depends on the query as a whole. */
  listed?: (record: Stored<T>, query: Record<string, string>, me: Me) => boolean;
  /** Fields searched by the query's `q` or `search`. */
  search?: readonly (keyof T & string)[];
  /** Newest first when not given. */
  sort?: Order<Stored<T>>;
  /** Who may see which records; the rest is answered as if it were not there. */
  visible?: (record: Stored<T>, me: Me) => boolean;
  /** What the answer adds to the record, or leaves out of it. */
  view?: (record: Stored<T>, me: Me) => object;
  defaults?: (me: Me) => Partial<T>;
  /** Fields that can't be empty, with the sentence that says so. */
  required?: { [K in keyof T]?: string };
  /** Fields that clients can't write. */
  fixed?: readonly (keyof T & string)[];
  /** The last word on what is written; refuses by raising an `ApiError`. */
  accept?: (patch: Sent<T>, me: Me, before: Stored<T> | null) => Partial<T>;
  /** Refuses a deletion by raising an `ApiError`. */
  mayDelete?: (record: Stored<T>, me: Me) => void;
  changed?: (record: Stored<T>, me: Me, how: 'created' | 'updated' | 'deleted') => void;
  /** `POST <record>/<action>` that sets fields. */
  actions?: Record<string, Partial<T> | ((record: Stored<T>, me: Me) => Partial<T>)>;
  only?: readonly Operation[];
};

const isEmpty = (value: unknown) =>
  value === undefined || value === null || (typeof value === 'string' && value.trim() === '');

/** The routes of one kind of record, by the one write rule (see `store.ts`). */
export const resource =
  <T extends object>(records: Collection<T>) =>
  // In a call of its own, for the row's fields to be checked against the record's type.
  <Path extends string>(row: Row<T, Path>) => {
    const routes = router();
    const { entityType } = row;
    const path: string = row.path;
    const recordPath = `${path}/:id`;
    const modules = row.module === null ? null : ([row.module].flat() as ModuleKey[]);
    const parents = [...path.matchAll(/:(\w+)/g)].map((found) => found[1] as keyof T & string);
    const has = (operation: Operation) => !row.only || row.only.includes(operation);
    const view = (record: Stored<T>, me: Me) => row.view?.(record, me) ?? record;

    const mayRead = ({ var: { me } }: Ctx) => {
      if (modules && !row.readableByAll && !canRead(me, ...modules)) throw forbidden();
    };
    const mayWrite = ({ var: { me } }: Ctx) => {
      const may = modules ? canWrite(me, ...modules) : me.member.roleInCompany !== 'viewer';
      if (!may || row.writers?.(me) === false) throw forbidden();
    };

    const underParents = (c: Ctx, record: Stored<T>) =>
      parents.every((field) => record[field] === c.req.param(field)) &&
      (row.visible?.(record, c.var.me) ?? true);

    const recordOf = (c: Ctx) => {
      const record = records.of(c.var.me.company).get(c.req.param('id'));
      if (!record || !underParents(c, record)) throw notFound();
      return record;
    };

    const tell = (c: Ctx, record: Stored<T>, how: 'created' | 'updated' | 'deleted') => {
      if (entityType) chronicle(c.var.me, entityType, how, record.id, tellingFields(record));
      row.changed?.(record, c.var.me, how);
    };

    const accepted = async (c: Ctx, before: Stored<T> | null) => {
      const patch = await bodyOf<T>(c);
      for (const field of row.fixed ?? []) delete patch[field];
      for (const field of parents) patch[field] = c.req.param(field) as T[typeof field];
      for (const [field, sentence] of Object.entries(row.required ?? {})) {
        const given = Object.hasOwn(patch, field) || !before;
        if (given && isEmpty(patch[field as keyof T])) throw badRequest(sentence as string);
      }
      return row.accept?.(patch as Sent<T>, c.var.me, before) ?? patch;
    };

    const listOf = (c: Ctx) => {
      const { me } = c.var;
      const asked = c.req.query();
      const words = (asked.q ?? asked.search ?? '').trim().toLowerCase();
      const tests: ((record: Stored<T>) => boolean)[] = [];
      const { listed } = row;
      if (listed) tests.push((record) => listed(record, asked, me));
      if (parents.length > 0 || row.visible) tests.push((record) => underParents(c, record));
      for (const field of row.equal ?? []) {
        const value = asked[field];
        if (value) tests.push((record) => String(record[field]) === value);
      }
      for (const [name, fits] of Object.entries(row.filters ?? {})) {
        const value = asked[name];
        if (value) tests.push((record) => fits(record, value, me));
      }
      const searched = row.search;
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
        .sort(row.sort ?? newestFirst);
    };

    if (has('list')) {
      routes.get(path, (c) => {
        mayRead(c);
        const found = listOf(c);
        const asked = c.req.query('limit') ?? c.req.query('pageSize');
        if (row.answer === 'list' && !asked) return c.json(found.map((one) => view(one, c.var.me)));
        const page = pageOf(c, found);
        const items = page.items.map((record) => view(record, c.var.me));
        return c.json(row.answer === 'list' ? items : { ...page, items });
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
          .insert({ ...row.defaults?.(c.var.me), ...values } as T);
        tell(c, record, 'created');
        return c.json(view(record, c.var.me), 201);
      });
    }
    if (has('update')) {
      routes.patch(recordPath, async (c) => {
        mayWrite(c);
        const before = recordOf(c);
        const patch = await accepted(c, before);
        const record = records.of(c.var.me.company).update(before.id, patch);
        tell(c, record, 'updated');
        return c.json(view(record, c.var.me));
      });
    }
    if (has('delete')) {
      routes.delete(recordPath, (c) => {
        mayWrite(c);
        const record = recordOf(c);
        row.mayDelete?.(record, c.var.me);
        records.of(c.var.me.company).remove(record.id);
        tell(c, record, 'deleted');
        return done(c);
      });
    }
    for (const [action, fields] of Object.entries(row.actions ?? {})) {
      routes.post(`${recordPath}/${action}`, (c) => {
        mayWrite(c);
        const before = recordOf(c);
        const patch = typeof fields === 'function' ? fields(before, c.var.me) : fields;
        const record = records.of(c.var.me.company).update(before.id, patch);
        tell(c, record, 'updated');
        return c.json(view(record, c.var.me));
      });
    }
    return routes;
  };

import { asItems } from './asItems';

type Page<Item> = { items?: Item[] | null; total?: number | null };

/** Reads page after page up to the server's total. Without a total only the first page is read. */
export async function allPages<Item>(
  limit: number,
  load: (page: { limit: number; offset: number }) => Promise<Page<Item> | null>,
) {
  const items: Item[] = [];
  for (let offset = 0; ; offset += limit) {
    const page = await load({ limit, offset });
    const rows = asItems(page);
    items.push(...rows);
    if (rows.length < limit || items.length >= Number(page?.total ?? 0)) {
      return { items, total: items.length };
    }
  }
}

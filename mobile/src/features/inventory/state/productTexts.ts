import type { Product, ProductPrices } from '@/api/inventory/stock';
import type { RowTexts } from '../RowTextField';

export const PRODUCT_FIELDS = [
  'name',
  'unit',
  'reorderLevel',
  'purchasePrice',
  'markupPercent',
  'retailPrice',
] as const;

export type ProductField = (typeof PRODUCT_FIELDS)[number];
type ProductTexts = Record<ProductField, string>;

export const cardTextName = ({ id }: Product, field: ProductField) => `${id}:${field}`;

export const storedText = (product: Product, field: ProductField) => String(product[field] ?? '');

/** What a card shows: the typed texts, and the stored ones where nothing was typed. */
export const cardTextsOf = (product: Product, typed: RowTexts) =>
  Object.fromEntries(
    PRODUCT_FIELDS.map((field) => [
      field,
      typed[cardTextName(product, field)] ?? storedText(product, field),
    ]),
  ) as ProductTexts;

export function isCardChanged(product: Product, typed: RowTexts) {
  const texts = cardTextsOf(product, typed);
  return PRODUCT_FIELDS.some((field) => texts[field] !== storedText(product, field));
}

/** Sent as typed: any relation between the prices is the server's. */
export const pricesOf = (texts: ProductTexts): ProductPrices => ({
  reorderLevel: texts.reorderLevel.trim() || null,
  purchasePrice: texts.purchasePrice.trim() || null,
  markupPercent: texts.markupPercent.trim() || null,
  retailPrice: texts.retailPrice.trim() || null,
});

import type { Product, ProductPrices } from '@/api/inventory/stock';
import type { RowTexts } from '../RowTextField';

/** Each as the object of a sentence. */
const PRODUCT_LABELS = {
  name: 'наименование',
  unit: 'единицу',
  reorderLevel: 'порог',
  purchasePrice: 'цену закупки',
  markupPercent: 'наценку',
  retailPrice: 'розничную цену',
};

export type ProductField = keyof typeof PRODUCT_LABELS;
const PRODUCT_FIELDS = Object.keys(PRODUCT_LABELS) as ProductField[];
type ProductTexts = Record<ProductField, string>;

export const cardTextName = ({ id }: Pick<Product, 'id'>, field: ProductField) => `${id}:${field}`;

export const cardTextNames = (product: Product) =>
  PRODUCT_FIELDS.map((field) => cardTextName(product, field));

export const storedText = (product: Product, field: ProductField) => String(product[field] ?? '');

/** For a save that would replace a colleague's change unseen. */
export const refusalOf = (name: string) => PRODUCT_LABELS[name.split(':')[1] as ProductField];

/** The texts of a card that the user has changed. */
export const changedTexts = (product: Product, typed: RowTexts) =>
  PRODUCT_FIELDS.flatMap((field) => {
    const text = typed[cardTextName(product, field)];
    return text === undefined ? [] : [[field, text] as const];
  });

export const storedTexts = (product: Product): RowTexts =>
  Object.fromEntries(
    PRODUCT_FIELDS.map((field) => [cardTextName(product, field), storedText(product, field)]),
  );

/** What the product has in the field that `cardTextName` names. */
export function storedTextOf(products: readonly Product[], name: string) {
  const [id, field] = name.split(':');
  const product = products.find((one) => one.id === id);
  return product && storedText(product, field as ProductField);
}

/** Sent as typed: any relation between the prices is the server's. */
export const pricesOf = (texts: ProductTexts): ProductPrices => ({
  reorderLevel: texts.reorderLevel.trim() || null,
  purchasePrice: texts.purchasePrice.trim() || null,
  markupPercent: texts.markupPercent.trim() || null,
  retailPrice: texts.retailPrice.trim() || null,
});

/** The whole body of a save: the user's changes over the product as the server has it by now. */
export function productBody(stored: Product, changes: ReturnType<typeof changedTexts>) {
  const fields = PRODUCT_FIELDS.map((field) => [field, storedText(stored, field)] as const);
  const texts = Object.fromEntries([...fields, ...changes]) as ProductTexts;
  return { name: texts.name, unit: texts.unit, ...pricesOf(texts) };
}

import { badRequest } from '../../core/errors';
import { textOf } from '../../core/http';
import { products, warehouses } from './records';

type Company = { id: string };

/** A decimal that is not negative, with a point or a comma; null when it is empty. */
export function decimalOf(value: unknown, refusal: string): number | null {
  const text = String(value ?? '')
    .replace(/\s/g, '')
    .replace(',', '.');
  if (text === '') return null;
  if (!/^\d+(\.\d*)?$/.test(text)) throw badRequest(refusal);
  return Number(text);
}

export function positiveQty(value: unknown): number {
  const refusal = 'Количество должно быть числом больше нуля.';
  const qty = decimalOf(value, refusal);
  if (!qty) throw badRequest(refusal);
  return qty;
}

export function activeWarehouse(company: Company, id: unknown) {
  const warehouse = warehouses.of(company).get(textOf(id));
  if (!warehouse) throw badRequest('Склад не найден.');
  if (warehouse.isArchived) throw badRequest(`Склад «${warehouse.name}» в архиве.`);
  return warehouse;
}

export function knownProduct(company: Company, id: unknown) {
  const product = products.of(company).get(textOf(id));
  if (!product) throw badRequest('Товар не найден.');
  return product;
}

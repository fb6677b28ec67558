import {
  createProduct,
  deleteProduct,
  exportPriceList,
  generateProductBarcode,
  type Product,
  updateProduct,
} from '@/api/inventory/stock';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { useDownload } from '@/files/useDownload';
import { ownMessage } from '@/lib/errorTexts';
import { refresh } from '@/lib/queryClient';
import { notifySuccess } from '@/toast';
import { refusalOr } from '../apiErrMsg';
import { inventoryKeys } from '../inventoryKeys';
import { patchCachedRow } from '../inventoryQueries';
import { NO_ROW_TEXTS } from '../RowTextField';
import { cardTextName, cardTextsOf, PRODUCT_FIELDS, pricesOf } from './productTexts';

const NEW_PRODUCT = {
  sku: '',
  name: '',
  unit: 'шт',
  reorderLevel: '',
  purchasePrice: '',
  markupPercent: '',
  retailPrice: '',
};

export type ProductActions = ReturnType<typeof useProductActions>;

export function useProductActions(warehouseId: string) {
  const newForm = useRecordForm({ empty: NEW_PRODUCT });
  const cardTexts = useRecordForm({ empty: NO_ROW_TEXTS });

  const createM = useAction(
    async () => {
      await newForm.submit((texts) =>
        createProduct({
          sku: texts.sku.trim(),
          name: texts.name.trim(),
          unit: texts.unit.trim() || 'шт',
          ...pricesOf(texts),
        }),
      );
      notifySuccess('Товар создан');
      await invalidate('product', inventoryKeys.products);
    },
    { errorText: refusalOr('Не удалось создать товар') },
  );
  const saveM = useAction(
    async (product: Product) => {
      await cardTexts.submit(
        async (typed) => {
          const texts = cardTextsOf(product, typed);
          const body = { name: texts.name, unit: texts.unit, ...pricesOf(texts) };
          await updateProduct(product.id, body);
          patchCachedRow(inventoryKeys.products, product.id, body);
        },
        { clear: PRODUCT_FIELDS.map((field) => cardTextName(product, field)) },
      );
      notifySuccess('Товар сохранён');
      await invalidate('product', inventoryKeys.products);
    },
    { rowId: ({ id }) => id, errorText: refusalOr('Не удалось сохранить товар') },
  );
  const deleteM = useAction(
    async (id: string) => {
      await deleteProduct(id);
      notifySuccess('Товар удалён');
      await invalidate('product', inventoryKeys.products, inventoryKeys.balances);
    },
    { rowId: (id) => id, errorText: refusalOr('Не удалось удалить товар') },
  );
  const barcodeM = useAction(
    async (id: string) => {
      const { barcode } = await generateProductBarcode(id);
      patchCachedRow(inventoryKeys.products, id, { primaryBarcode: barcode });
      notifySuccess('Штрихкод сгенерирован');
      void refresh(inventoryKeys.products);
    },
    { rowId: (id) => id, errorText: ownMessage },
  );
  const priceListM = useDownload(
    async (format: 'pdf' | 'xlsx') => {
      const { arrayBuffer, filename } = await exportPriceList({
        format,
        warehouseIds: [warehouseId],
      });
      return { arrayBuffer, filename: filename || `price-list.${format}`, title: 'Прайс-лист' };
    },
    { open: 'share', errorText: refusalOr('Не удалось выгрузить прайс') },
  );

  const busy = saveM.isPending || deleteM.isPending;
  return { newForm, cardTexts, createM, saveM, deleteM, barcodeM, priceListM, busy };
}

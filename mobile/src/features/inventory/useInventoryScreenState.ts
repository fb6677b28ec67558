import { useModuleAccess } from '@/access/useModuleAccess';
import { useSectionOpen } from '@/components/layout/useSectionOpen';
import type { ModuleRouteParams } from '@/navigation/moduleRoutes';
import { useBlockShown } from '@/uiVisibility';
import { useShipmentRegistry } from './shipments/useShipmentRegistry';
import { useBalanceLines } from './state/useBalanceLines';
import { useCatalogView } from './state/useCatalogView';
import { useCount } from './state/useCount';
import { useGroupActions } from './state/useGroupActions';
import { useProductActions } from './state/useProductActions';
import { useReceipt } from './state/useReceipt';
import { useStock } from './state/useStock';
import { useWarehouseActions } from './state/useWarehouseActions';

export type InventoryScreenState = ReturnType<typeof useInventoryScreenState>;

export function useInventoryScreenState(params: ModuleRouteParams | undefined) {
  const canWrite = useModuleAccess().canWriteModule('inventory');
  const isShown = useBlockShown('inventory');
  const stock = useStock(params?.warehouseId?.trim() ?? '');
  const receiptSection = useSectionOpen('inventory-receipt');
  const countSection = useSectionOpen('inventory-adjustment');
  const canChangeStock = canWrite && stock.warehouseId !== '' && stock.products.length > 0;

  const catalogView = useCatalogView(stock, isShown('products'));
  const balanceLines = useBalanceLines(stock, isShown('balances'));
  const warehouseActions = useWarehouseActions();
  const groupActions = useGroupActions(stock.warehouseId);
  const productActions = useProductActions(stock);
  const receipt = useReceipt(stock, canChangeStock && receiptSection.isOpen);
  const count = useCount(stock);
  const registry = useShipmentRegistry(isShown('shipments'), canWrite);

  return {
    canWrite,
    canChangeStock,
    highlightProductId: params?.highlightProductId?.trim() ?? '',
    stock,
    catalogView,
    balanceLines,
    warehouseActions,
    groupActions,
    productActions,
    receipt,
    receiptSection,
    count,
    countSection,
    registry,
  };
}

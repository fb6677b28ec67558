import { StyleSheet, View } from 'react-native';
import { useShallow } from 'zustand/react/shallow';
import { type CashShift, closeCashShift, openCashShift } from '@/api/money/cashShifts';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { FormSelect } from '@/components/fields/FormFields';
import { namedOptions } from '@/components/fields/namedOptions';
import { Card } from '@/components/layout/Card';
import { FailedState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/SkeletonRows';
import { type Leaving, leaveForm } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { useWrites } from '@/data/writes';
import { formatMinuteRu } from '@/format/formatDateTimeRu';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { moneyQueries } from '../moneyQueries';
import { MY_SHIFT, useMyShift } from '../state/useOperationEditing';

const NOT_CHOSEN = '— не выбрана —';

type CashShiftPanelProps = {
  canWrite: boolean;
  /** Of an operation, which can't be saved any more once the shift is closed. */
  correction: Leaving;
};

/** A cashier opens and closes the shift to which the operations belong. */
export function CashShiftPanel({ canWrite, correction }: CashShiftPanelProps) {
  const newShift = useRecordForm({ record: MY_SHIFT, empty: { locationId: '' } });
  const chosenId = useFormValue(newShift, 'locationId');
  const { items: locations, query: locationsQ } = useList(moneyQueries.cashLocations);
  const shiftQ = useMyShift();
  /** The panel must not offer the same again until the shift has been refetched. */
  const showShift = (shift: Partial<CashShift> | null) =>
    queryClient.setQueryData(moneyQueries.myCashShift.queryKey, shift);
  const openM = useAction(
    async () => {
      await newShift.submit(async ({ locationId }) => {
        await openCashShift(locationId ? { locationId } : {});
        showShift({ status: 'open', locationId });
      });
      notifyInfo('Смена открыта');
    },
    { record: MY_SHIFT },
  );
  const corrections = useWrites(
    useShallow(({ all }) =>
      all
        .map(({ name }) => name.split('/'))
        .flatMap(([entity, id]) => (entity === 'operation' && id ? [id] : [])),
    ),
  );
  const closeM = useAction(
    async (shiftId: string) => {
      await closeCashShift(shiftId);
      showShift(null);
      notifyInfo('Смена закрыта');
    },
    // An operation that is still being saved belongs to this shift, and would be refused after it.
    {
      record: MY_SHIFT,
      others: [['operation'], ...corrections.map((id) => ['operation', id] as const)],
    },
  );

  const nameOf = (id: string) => locations.find((location) => location.id === id)?.name;
  const shift = shiftQ.data?.status === 'open' ? shiftQ.data : null;
  const since = formatMinuteRu(shift?.openedAt, '');
  return (
    <Card
      title="Касса и смена"
      hint="Операции сотрудника привязываются к открытой смене и точке. После закрытия смены правки операций — только у владельца или администратора."
    >
      {shiftQ.isLoading ? (
        <SkeletonRows count={2} />
      ) : shift ? (
        <>
          <View style={styles.facts}>
            <AppText kind="strong">{`Смена открыта${since && ` с ${since}`}`}</AppText>
            {shift.locationId ? (
              <AppText kind="second" tone="textSecondary">
                {'Точка смены: '}
                <AppText kind="second" style={styles.place}>
                  {nameOf(shift.locationId) ||
                    (locationsQ.data ? 'Точка удалена из справочника' : '—')}
                </AppText>
              </AppText>
            ) : null}
          </View>
          <Button
            main
            variant="outline"
            title="Закрыть смену"
            busy={closeM.isPending}
            disabled={!canWrite || !shift.id}
            onPress={() => leaveForm(correction, () => shift.id && closeM.mutate(shift.id))}
          />
        </>
      ) : (
        <>
          <FormSelect
            form={newShift}
            name="locationId"
            caption="Точка / касса"
            label="Точка / касса (если заведена владельцем)"
            display={nameOf(chosenId) ?? NOT_CHOSEN}
            query={locationsQ}
            options={[{ id: '', label: NOT_CHOSEN }, ...namedOptions(locations)]}
            disabled={openM.isPending}
          />
          {locationsQ.data && locations.length === 0 && (
            <AppText kind="caption" tone="textMuted">
              Точки пока не настроены. Руководителю нужно добавить точку в справочнике на экране
              «Деньги».
            </AppText>
          )}
          <Button
            main
            title="Открыть смену"
            busy={openM.isPending}
            disabled={!canWrite}
            onPress={() => openM.mutate()}
          />
        </>
      )}
      {shiftQ.isError && (
        <FailedState
          text="Не удалось загрузить статус смены."
          busy={shiftQ.isFetching}
          onRetry={shiftQ.refetch}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  facts: { gap: 2 },
  place: { fontWeight: '700' },
});

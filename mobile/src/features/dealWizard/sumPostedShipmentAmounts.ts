type Amounts = { status: string; totalAmount?: string | number | null };

const parseAmount = (value: Amounts['totalAmount']) => {
  const amount = Number.parseFloat(String(value ?? '').replace(',', '.'));
  return Number.isFinite(amount) ? amount : 0;
};

/** What a deal is worth by its shipments; drafts and cancelled ones don't count. */
export function sumPostedShipmentAmounts(shipments: readonly Amounts[]): number {
  const sum = shipments
    .filter(({ status }) => status === 'posted')
    .reduce((total, { totalAmount }) => total + parseAmount(totalAmount), 0);
  return Math.round((sum + Number.EPSILON) * 100) / 100;
}

/** The running requests that change a shipment's lines. They outlive the modal that sent them. */
export const runningWrites = new Map<string, Promise<unknown>>();

export function trackWrite(shipmentId: string, request: Promise<unknown>) {
  runningWrites.set(shipmentId, request);
  return request.finally(() => runningWrites.delete(shipmentId));
}

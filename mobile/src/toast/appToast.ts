export type AppToast = { message: string; type: 'error' | 'success' };

type ToastListener = (message: string, type: AppToast['type']) => void;

const listeners = new Set<ToastListener>();

export function subscribeAppToast(listener: ToastListener): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function emitAppToast(message: string, type: AppToast['type']) {
  for (const listener of listeners) {
    try {
      listener(message, type);
    } catch {
      // One broken listener must not keep the message from the others.
    }
  }
}

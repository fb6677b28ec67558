import { create } from 'zustand';
import { createQueue } from '@/lib/createQueue';
import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { secureDelete, secureGet, secureSet } from '@/platform/secureStorage';
import { clearPersistedNavigationState } from './navigationPersistence';

export type SessionTokens = { accessToken: string; refreshToken: string };

type RenewedSession = { sessionNumber: number; refreshToken: string };

type AuthState = {
  accessToken: string | null;
  refreshToken: string | null;
  /** True until the stored session has been read. */
  loading: boolean;
  /** A module that the shell opens once, after a sign-up. */
  pendingInitialModuleKey: ModuleRouteKey | null;
  /**
   * Counts the sessions of this run. Sign-in, sign-out and a company switch begin a new one, a
   * renewal of the tokens does not. A response belongs to the session that sent its request.
   */
  sessionNumber: number;
  setSession(tokens: SessionTokens): Promise<void>;
  /** Stores renewed tokens; false when the session that they renew has ended meanwhile. */
  renewSession(tokens: SessionTokens, renewed: RenewedSession): Promise<boolean>;
  setAccessToken(token: string | null): Promise<void>;
  setPendingInitialModuleKey(key: ModuleRouteKey | null): void;
  /** With a number it ends that session only, and does nothing once another one has begun. */
  clearAuth(sessionNumber?: number): Promise<void>;
  hydrate(): Promise<void>;
};

const ACCESS_TOKEN = 'mobile-access-token';
const REFRESH_TOKEN = 'mobile-refresh-token';

// Each change of the session is several writes. They run one change after the other, or a sign-out
// and a late renewal could leave the tokens of a closed session on the device.
const enqueue = createQueue();

async function storeTokens({ accessToken, refreshToken }: SessionTokens) {
  await secureSet(ACCESS_TOKEN, accessToken);
  await secureSet(REFRESH_TOKEN, refreshToken);
}

export const useAuthStore = create<AuthState>((set, get) => ({
  accessToken: null,
  refreshToken: null,
  loading: true,
  pendingInitialModuleKey: null,
  sessionNumber: 0,

  setSession: ({ accessToken, refreshToken }) =>
    enqueue(async () => {
      await storeTokens({ accessToken, refreshToken });
      set({ accessToken, refreshToken, sessionNumber: get().sessionNumber + 1 });
    }),

  renewSession: ({ accessToken, refreshToken }, renewed) =>
    enqueue(async () => {
      if (get().sessionNumber === renewed.sessionNumber) {
        await storeTokens({ accessToken, refreshToken });
        set({ accessToken, refreshToken });
        return true;
      }
      // A company switch may go on with the refresh token that has just been spent.
      if (get().refreshToken === renewed.refreshToken) {
        await secureSet(REFRESH_TOKEN, refreshToken);
        set({ refreshToken });
      }
      return false;
    }),

  setAccessToken: (token) =>
    enqueue(async () => {
      if (token) await secureSet(ACCESS_TOKEN, token);
      else await secureDelete(ACCESS_TOKEN);
      set({ accessToken: token || null, sessionNumber: get().sessionNumber + 1 });
    }),

  setPendingInitialModuleKey: (pendingInitialModuleKey) => set({ pendingInitialModuleKey }),

  clearAuth: (sessionNumber) =>
    enqueue(async () => {
      if (sessionNumber !== undefined && sessionNumber !== get().sessionNumber) return;
      await secureDelete(ACCESS_TOKEN);
      await secureDelete(REFRESH_TOKEN);
      await clearPersistedNavigationState();
      set({
        accessToken: null,
        refreshToken: null,
        pendingInitialModuleKey: null,
        sessionNumber: get().sessionNumber + 1,
      });
    }),

  hydrate: () =>
    enqueue(async () => {
      let stored: (string | null)[] = [];
      try {
        stored = await Promise.all([secureGet(ACCESS_TOKEN), secureGet(REFRESH_TOKEN)]);
      } catch {
        // A keystore that can't be read holds no session: the user signs in again.
      }
      const accessToken = stored[0] || null;
      // Left by a session whose tokens are lost: whoever signs in next may be somebody else.
      if (!accessToken) await clearPersistedNavigationState();
      set({
        accessToken,
        refreshToken: stored[1] || null,
        loading: false,
        sessionNumber: get().sessionNumber + (accessToken ? 1 : 0),
      });
    }),
}));

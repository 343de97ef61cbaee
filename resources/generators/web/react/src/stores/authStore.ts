import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { authApi } from '../api/authApi';
import type { AuthState, LoginRequest, RegisterRequest } from '../types/auth';

interface AuthStore extends AuthState {
  login: (credentials: LoginRequest) => Promise<void>;
  logout: () => Promise<void>;
  register: (data: RegisterRequest) => Promise<void>;
  checkAuth: () => Promise<void>;
  refreshAccessToken: () => Promise<boolean>;
  clearError: () => void;
}

const signedOut = { user: null, accessToken: null, refreshToken: null, isAuthenticated: false };

// Other tabs also refresh the tokens. Saving an unchanged state would overwrite the new tokens with old ones.
let latest: string | null = null;
const storage = createJSONStorage(() => ({
  getItem: (name) => (latest = localStorage.getItem(name)),
  setItem: (name, text) => text === latest || localStorage.setItem(name, (latest = text)),
  removeItem: (name) => localStorage.removeItem(name),
}));

export const useAuthStore = create<AuthStore>()(
  persist(
    (set, get) => ({
      ...signedOut,
      isLoading: false,
      error: null,

      login: async (credentials) => {
        set({ isLoading: true, error: null });
        const { data, error } = await authApi.login(credentials);
        set(data ? { ...data, isAuthenticated: true, isLoading: false } : { error: error || 'Login failed', isLoading: false });
      },

      logout: async () => {
        await authApi.logout();
        set({ ...signedOut, error: null });
      },

      register: async (data) => {
        set({ isLoading: true, error: null });
        const { success, error } = await authApi.register(data);
        set({ error: success ? null : error || 'Registration failed', isLoading: false });
      },

      checkAuth: async () => {
        if (!get().accessToken) return set({ isAuthenticated: false, user: null });
        set({ isLoading: true });
        // If the server rejects the tokens, the HTTP client ends the session. If the server is down, the user stays logged in.
        const { data: user } = await authApi.me();
        set(user ? { user, isAuthenticated: true, isLoading: false } : { isLoading: false });
      },

      refreshAccessToken: async () => {
        const { refreshToken } = get();
        if (!refreshToken) return false;
        const { data } = await authApi.refresh(refreshToken);
        if (data) set({ ...data, isAuthenticated: true });
        return Boolean(data);
      },

      clearError: () => set({ error: null }),
    }),
    {
      name: 'auth-storage',
      storage,
      partialize: ({ accessToken, refreshToken, user, isAuthenticated }) => ({ accessToken, refreshToken, user, isAuthenticated }),
    },
  ),
);

// The HTTP client and other tabs can also change the tokens in localStorage.
window.addEventListener('storage', ({ key }) => {
  if (key === 'auth-storage') useAuthStore.persist.rehydrate();
});

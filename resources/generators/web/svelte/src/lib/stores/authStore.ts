import { derived, writable } from 'svelte/store';
import { browser } from '$app/environment';
import { goto } from '$app/navigation';
import { fromApiFieldName } from '$lib/api/config';
import type { ApiResponse, AuthState, LoginRequest, RegisterRequest, TokenResponse, User } from '$lib/types/auth';

const API_URL = '<%backend.apiUrl%>';

const signedOut: AuthState = { user: null, accessToken: null, isAuthenticated: false, isLoading: false, error: null };
const storedToken = () => (browser ? localStorage.getItem('accessToken') : null);

%% include shared/api/convertFromApi.inc

/** Never throws. */
async function apiCall<T>(method: string, endpoint: string, body?: object): Promise<ApiResponse<T>> {
  try {
    const token = storedToken();
    const response = await fetch(API_URL + endpoint, {
      method,
      headers: { 'Content-Type': 'application/json', ...(token ? { Authorization: `Bearer ${token}` } : {}) },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(10000),
    });
    const answer = await response.json();
    if ('success' in answer) return answer;
    return response.ok ? { success: true, data: convertFromApi<T>(answer) } : { success: false, error: answer.detail || 'Request failed' };
  } catch {
    return { success: false, error: 'Network error' };
  }
}

function createAuthStore() {
  const { subscribe, set, update } = writable<AuthState>({ ...signedOut, accessToken: storedToken() });
  const change = (changes: Partial<AuthState>) => update((state) => ({ ...state, ...changes }));

  // The HTTP client and other tabs renew the tokens in storage.
  if (browser) window.addEventListener('storage', () => change({ accessToken: storedToken() }));

  function endSession() {
    localStorage.removeItem('accessToken');
    localStorage.removeItem('refreshToken');
    set(signedOut);
  }

  return {
    subscribe,

    async login(credentials: LoginRequest) {
      change({ isLoading: true, error: null });
      const { success, data, error } = await apiCall<TokenResponse>('POST', '/auth/login', credentials);
      if (!success || !data) return change({ error: error || 'Login failed', isLoading: false });
      localStorage.setItem('accessToken', data.accessToken);
      localStorage.setItem('refreshToken', data.refreshToken);
      change({ user: data.user, accessToken: data.accessToken, isAuthenticated: true, isLoading: false });
    },

    async logout() {
      await apiCall('POST', '/auth/logout');
      endSession();
      await goto('/login');
    },

    async register(data: RegisterRequest) {
      const { success, error } = await apiCall<User>('POST', '/auth/register', data);
      change({ isLoading: false, error: success ? null : error || 'Registration failed' });
      return success;
    },

    async checkAuth() {
      const accessToken = storedToken();
      if (!accessToken) return change({ isAuthenticated: false, user: null });
      change({ isLoading: true, accessToken });
      const { success, data } = await apiCall<User>('GET', '/auth/me');
      if (success && data) change({ user: data, isAuthenticated: true, isLoading: false });
      else endSession();
    },

    /** The answer doesn't tell whether the account exists. */
    async forgotPassword(email: string) {
      await apiCall('POST', '/auth/forgot-password', { email });
      return true;
    },

    resetPassword: async (token: string, password: string) => (await apiCall('POST', '/auth/reset-password', { token, password })).success,
    getUsers: async () => (await apiCall<User[]>('GET', '/users')).data ?? [],
    /** A blank password is left out. */
    updateUser: async (id: number, data: Partial<RegisterRequest>) =>
      (await apiCall('PUT', `/users/${id}`, { ...data, password: data.password || undefined })).success,
    deleteUser: async (id: number) => (await apiCall('DELETE', `/users/${id}`)).success,
    clearError: () => change({ error: null }),
  };
}

export const authStore = createAuthStore();
export const isAuthenticated = derived(authStore, (state) => state.isAuthenticated);
export const isAdmin = derived(authStore, (state) => state.user?.role === 'admin');
export const user = derived(authStore, (state) => state.user);

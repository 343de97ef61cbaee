import { derived, writable } from 'svelte/store';
import { browser } from '$app/environment';
import { goto } from '$app/navigation';
import { createQuery } from '@tanstack/svelte-query';
import client, { NO_ANSWER, reasonOf } from '$lib/api/client';
import { fromApiFieldName } from '$lib/api/config';
import { namesOf } from '$lib/api/names';
import type { ApiResponse, AuthState, LoginRequest, RegisterRequest, TokenResponse, User } from '$lib/types/auth';

const signedOut: AuthState = { user: null, accessToken: null, isAuthenticated: false, isLoading: false, error: null };
const storedToken = () => (browser ? localStorage.getItem('accessToken') : null);

%% include shared/api/convertFromApi.inc

/** Returns an unsuccessful response instead of throwing an error. */
async function apiCall<T>(method: string, url: string, data?: object): Promise<ApiResponse<T>> {
  try {
    const answer = (await client.request({ method, url, data })).data;
    return 'success' in answer ? answer : { success: true, data: convertFromApi<T>(answer) };
  } catch (error) {
    return { success: false, error: reasonOf(error) ?? NO_ANSWER };
  }
}

function createAuthStore() {
  const { subscribe, set, update } = writable<AuthState>({ ...signedOut, accessToken: storedToken() });
  const change = (changes: Partial<AuthState>) => update((state) => ({ ...state, ...changes }));

  // The HTTP client and other tabs can also change the tokens in localStorage.
  if (browser) window.addEventListener('storage', () => change({ accessToken: storedToken() }));

  function endSession() {
    localStorage.removeItem('accessToken');
    localStorage.removeItem('refreshToken');
    set(signedOut);
  }

  /** Returns whether the request succeeded. Otherwise, `error` in the store contains the reason. */
  async function send(method: string, endpoint: string, data?: object) {
    const { success, error = null } = await apiCall(method, endpoint, data);
    change({ error });
    return success;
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

    async checkAuth() {
      const accessToken = storedToken();
      if (!accessToken) return change({ isAuthenticated: false, user: null });
      change({ isLoading: true, accessToken });
      const { data, error = null } = await apiCall<User>('GET', '/auth/me');
      // If the server rejects the tokens, the HTTP client deletes them. If the server is down, the user stays logged in.
      change({ user: data ?? null, isAuthenticated: !!storedToken(), accessToken: storedToken(), isLoading: false, error });
    },

    forgotPassword: (email: string) => apiCall('POST', '/auth/forgot-password', { email }),
    resetPassword: (token: string, password: string) => send('POST', '/auth/reset-password', { token, password }),
    register: (data: RegisterRequest) => send('POST', '/auth/register', data),
    getUsers: async () => (await apiCall<User[]>('GET', '/users')).data ?? [],
    /** If the password is empty, the user keeps the current one. */
    updateUser: (id: number, data: Partial<RegisterRequest>) => send('PUT', `/users/${id}`, { ...data, password: data.password || undefined }),
    deleteUser: (id: number) => send('DELETE', `/users/${id}`),
    clearError: () => change({ error: null }),
  };
}

export const authStore = createAuthStore();
/** Returns all accounts, or only the user's own if the others are visible only to administrators. */
const getVisibleUsers = async () => (await apiCall<User[]>('GET', '/users')).data ?? [(await apiCall<User>('GET', '/auth/me')).data ?? []].flat();

/** Returns a query for the names of the accounts that the user can see. */
export function useNamesOfUser() {
  return createQuery({ queryKey: ['accounts'], queryFn: getVisibleUsers, select: (users: User[]) => namesOf(users, [['username']]) });
}

export const isAuthenticated = derived(authStore, (state) => state.isAuthenticated);
export const isAdmin = derived(authStore, (state) => state.user?.role === 'admin');
export const user = derived(authStore, (state) => state.user);

import { computed, ref } from 'vue';
import { defineStore } from 'pinia';
import { authApi } from '../api/authApi';
import type { LoginRequest, RegisterRequest, TokenResponse, User } from '../types/auth';

export const useAuthStore = defineStore('auth', () => {
  const user = ref<User | null>(null);
  const accessToken = ref<string | null>(null);
  const refreshToken = ref<string | null>(null);
  const isLoading = ref(false);
  const error = ref<string | null>(null);

  // If the server is down, the user stays logged in, even if the user hasn't been loaded yet.
  const isAuthenticated = computed(() => !!accessToken.value);
  const isAdmin = computed(() => user.value?.role === 'admin');

  function readTokens() {
    accessToken.value = localStorage.getItem('accessToken');
    refreshToken.value = localStorage.getItem('refreshToken');
    if (!accessToken.value) user.value = null;
  }

  readTokens();
  // The HTTP client and other tabs can also change the tokens in localStorage.
  window.addEventListener('storage', readTokens);

  function startSession(session: TokenResponse) {
    localStorage.setItem('accessToken', session.accessToken);
    localStorage.setItem('refreshToken', session.refreshToken);
    readTokens();
    user.value = session.user;
  }

  async function login(credentials: LoginRequest) {
    isLoading.value = true;
    clearError();
    const result = await authApi.login(credentials);
    if (result.data) startSession(result.data);
    else error.value = result.error || 'Login failed';
    isLoading.value = false;
  }

  async function logout() {
    await authApi.logout();
    localStorage.removeItem('accessToken');
    localStorage.removeItem('refreshToken');
    readTokens();
    clearError();
  }

  async function register(data: RegisterRequest) {
    isLoading.value = true;
    clearError();
    const result = await authApi.register(data);
    if (!result.success) error.value = result.error || 'Registration failed';
    isLoading.value = false;
    return result.success;
  }

  async function checkAuth() {
    if (!accessToken.value) return;
    isLoading.value = true;
    // If the server rejects the tokens, the HTTP client ends the session.
    const { data } = await authApi.me();
    if (data) user.value = data;
    isLoading.value = false;
  }

  async function doRefreshToken() {
    if (!refreshToken.value) return false;
    const { data } = await authApi.refresh(refreshToken.value);
    if (data) startSession(data);
    return Boolean(data);
  }

  function clearError() {
    error.value = null;
  }

  return { user, accessToken, refreshToken, isLoading, error, isAuthenticated, isAdmin, login, logout, register, checkAuth, doRefreshToken, clearError };
});

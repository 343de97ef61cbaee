import axios from 'axios';
import type { AxiosInstance, AxiosError, InternalAxiosRequestConfig } from 'axios';

// The key of the authentication store in localStorage.
const STORAGE_KEY = 'auth-storage';

function storedEntry() {
  try {
    return JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null');
  } catch {
    return null;
  }
}

function storedTokens(): { accessToken?: string | null; refreshToken?: string | null } {
  return storedEntry()?.state ?? {};
}

function changeSession(changes: object) {
  const entry = storedEntry();
  if (!entry) return;
  localStorage.setItem(STORAGE_KEY, JSON.stringify({ ...entry, state: { ...entry.state, ...changes } }));
  // Browsers send this event only to other tabs. Without it, the store in this tab would save its old tokens again.
  window.dispatchEvent(new StorageEvent('storage', { key: STORAGE_KEY }));
}

const storeTokens = (accessToken: string, refreshToken: string) => changeSession({ accessToken, refreshToken });
const clearSession = () => changeSession({ accessToken: null, refreshToken: null, user: null, isAuthenticated: false });

%% include shared/api/client.inc

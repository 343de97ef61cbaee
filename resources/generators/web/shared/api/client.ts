import axios from 'axios';
import type { AxiosInstance, AxiosError, InternalAxiosRequestConfig } from 'axios';

function storedTokens() {
  return { accessToken: localStorage.getItem('accessToken'), refreshToken: localStorage.getItem('refreshToken') };
}

// Browsers tell only other tabs, but this one's authentication store must hear of it too.
const announce = () => window.dispatchEvent(new StorageEvent('storage', { key: 'accessToken' }));

function storeTokens(accessToken: string, refreshToken: string) {
  localStorage.setItem('accessToken', accessToken);
  localStorage.setItem('refreshToken', refreshToken);
  announce();
}

function clearSession() {
  localStorage.removeItem('accessToken');
  localStorage.removeItem('refreshToken');
  announce();
}

%% include client.inc

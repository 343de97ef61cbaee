import axios from 'axios';
import type { AxiosInstance, AxiosError, InternalAxiosRequestConfig } from 'axios';

function storedTokens() {
  return { accessToken: localStorage.getItem('accessToken'), refreshToken: localStorage.getItem('refreshToken') };
}

// Browsers send storage events only to other tabs, but this tab's authentication store needs the event, too.
const notifyStore = () => window.dispatchEvent(new StorageEvent('storage', { key: 'accessToken' }));

function storeTokens(accessToken: string, refreshToken: string) {
  localStorage.setItem('accessToken', accessToken);
  localStorage.setItem('refreshToken', refreshToken);
  notifyStore();
}

function clearSession() {
  localStorage.removeItem('accessToken');
  localStorage.removeItem('refreshToken');
  notifyStore();
}

%% include client.inc

// Sends requests to the server
import { toApiObject, fromApiObject } from '../config/api.js';

const { hostname, port } = window.location;
const isOnThisComputer = ['localhost', '127.0.0.1'].includes(hostname) && port !== '';
const TIMEOUT_MS = 10000;
let baseUrl = '/api';

/** serve.py forwards requests to the backend. With any other file server on this computer, the pages contact the backend directly. */
async function askBackend(endpoint, options) {
  const response = await fetch(baseUrl + endpoint, options);
  const isAnswered = response.status === 502 || (response.headers.get('Content-Type') || '').includes('json');
  if (isAnswered || !isOnThisComputer || baseUrl !== '/api') return response;
  baseUrl = '<%backend.apiUrl%>';
  return fetch(baseUrl + endpoint, options);
}

%% include shared/api/signInRoutes.inc

function fetchWithToken(endpoint, options) {
  const headers = { 'Content-Type': 'application/json' };
  const token = localStorage.getItem('accessToken');
  if (token) headers.Authorization = `Bearer ${token}`;
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error('No response from the server<%backend.need%>'));
    setTimeout(fail, TIMEOUT_MS);
    askBackend(endpoint, Object.assign({ headers }, options)).then(resolve, fail);
  });
}

export function clearTokens() {
  localStorage.removeItem('accessToken');
  localStorage.removeItem('refreshToken');
}

export function storeTokens({ accessToken, refreshToken }) {
  localStorage.setItem('accessToken', accessToken);
  localStorage.setItem('refreshToken', refreshToken);
}

/** Returns false if the session has ended. Throws an error if the server is down or returns an error page, so that the user isn't logged out by mistake. */
async function refreshAccessToken() {
  const refreshToken = localStorage.getItem('refreshToken');
  if (!refreshToken) return false;
  const response = await fetchWithToken('/auth/refresh', { method: 'POST', body: JSON.stringify({ refreshToken }) });
  const body = await response.json().catch(() => null);
  if (!body || response.status >= 500) throw new Error('Token refresh failed');
  if (response.ok) {
    storeTokens(body.data || body);
    return true;
  }
  // A refresh token works only once. If another tab has used this one, that tab is about to store the new tokens.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  const newer = localStorage.getItem('refreshToken');
  return Boolean(newer) && newer !== refreshToken;
}

// Several failed requests share one refresh.
let refreshing = null;

/** Sends a request. If the access token has expired, refreshes it and retries the request. */
export async function send(endpoint, options) {
  const response = await fetchWithToken(endpoint, options);
  if (response.status !== 401 || SIGN_IN_ROUTES.test(endpoint)) return response;
  refreshing = refreshing || refreshAccessToken();
  try {
    if (await refreshing) return fetchWithToken(endpoint, options);
  } finally {
    refreshing = null;
  }
  clearTokens();
  return response;
}

async function request(endpoint, options, transformResponse = fromApiObject) {
  try {
    const response = await send(endpoint, options);
    if (response.status === 401 && !localStorage.getItem('accessToken')) {
      // If several requests fail, the first one has already changed the URL.
      const { hash } = window.location;
      if (!hash.startsWith('#/login?')) window.location.hash = `#/login?expired&redirect=${encodeURIComponent(`/index.html${hash}`)}`;
      throw new Error('Session expired. Please log in again.');
    }
    if (response.status === 204) return null;
    // Any record may be missing, but a whole list is missing only if it was added after the server was started.
    if (response.status === 404 && !/\/\d+$/.test(endpoint)) throw new Error('Restart the server, then try again.');
    const body = await response.json().catch(() => null);
    if (!response.ok) throw new Error((body && body.message) || `HTTP ${response.status}: ${response.statusText}<%backend.need%>`);
    // Proxies and captive portals return HTML with status 200, which isn't a success.
    if (!body) throw new Error('The response is not JSON<%backend.need%>');
    const result = body.data === undefined ? body : body.data;
    return transformResponse ? transformResponse(result, body) : result;
  } catch (error) {
    console.error('API Error:', error);
    throw error;
  }
}

export const api = {
  get: (endpoint) => request(endpoint),
  /** Returns the records in `data`, and their `total` number if the server has sent only some of them. */
  getList: (endpoint) => request(endpoint, undefined, (data, { total }) => ({ data: fromApiObject(data), total })),
  post: (endpoint, data) => request(endpoint, { method: 'POST', body: JSON.stringify(toApiObject(data)) }),
  put: (endpoint, data) => request(endpoint, { method: 'PUT', body: JSON.stringify(toApiObject(data)) }),
  delete: (endpoint) => request(endpoint, { method: 'DELETE' }, null),
};

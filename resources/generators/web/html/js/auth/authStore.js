// Authentication state management
import { send, storeTokens, clearTokens } from '../api/client.js';

const store = {
  user: null,
  isAuthenticated: false,
  isLoading: false,
  error: null,
  listeners: [],

  // The API client and other tabs renew the tokens, so only storage has them.
  get accessToken() {
    return localStorage.getItem('accessToken');
  },
  get refreshToken() {
    return localStorage.getItem('refreshToken');
  },

  /** Returns the function that ends the subscription. */
  subscribe(callback) {
    this.listeners.push(callback);
    return () => (this.listeners = this.listeners.filter((listener) => listener !== callback));
  },

  getState() {
    const { user, isAuthenticated, isLoading, error } = this;
    return { user, isAuthenticated, isLoading, error };
  },

  notify(changes) {
    Object.assign(this, changes);
    for (const listener of this.listeners) listener(this.getState());
  },

  /** Never throws. */
  async api(endpoint, method = 'GET', body = undefined) {
    try {
      return await (await send(endpoint, { method, body: JSON.stringify(body) })).json();
    } catch (error) {
      return { success: false, error: 'The server does not answer<%backend.need%>' };
    }
  },

  /** True when it succeeded. Else `error` tells why. */
  async change(endpoint, method, body, failure = 'Request failed') {
    this.notify({ isLoading: true, error: null });
    const { success, error } = await this.api(endpoint, method, body);
    this.notify({ isLoading: false, error: success ? null : error || failure });
    return success;
  },

  async login(email, password) {
    this.notify({ isLoading: true, error: null });
    const { success, data, error } = await this.api('/auth/login', 'POST', { email, password });
    if (success && data) {
      storeTokens(data);
      this.notify({ user: data.user, isAuthenticated: true, isLoading: false });
    } else {
      this.notify({ error: error || 'Login failed', isLoading: false });
    }
    return success;
  },

  async logout() {
    await this.api('/auth/logout', 'POST');
    clearTokens();
    this.notify({ user: null, isAuthenticated: false });
    window.location.href = '/login.html';
  },

  /** For administrators. */
  register(data) {
    return this.change('/auth/register', 'POST', data, 'Registration failed');
  },

  /** Tokens that are refused are removed by the API client. A backend that is down leaves them, and the user unknown. */
  async checkAuth() {
    if (this.accessToken) this.notify({ isLoading: true });
    const { success, data, error } = this.accessToken ? await this.api('/auth/me') : {};
    const user = (success && data) || null;
    this.notify({ user, isAuthenticated: Boolean(this.accessToken), isLoading: false, error: error || null });
    return this.isAuthenticated;
  },

  forgotPassword(email) {
    return this.api('/auth/forgot-password', 'POST', { email });
  },

  resetPassword(token, password) {
    return this.change('/auth/reset-password', 'POST', { token, password });
  },

  async getUsers() {
    return (await this.api('/users')).data || [];
  },

  /** A blank password is left out. */
  updateUser(id, data) {
    return this.change(`/users/${id}`, 'PUT', Object.assign({}, data, { password: data.password || undefined }));
  },

  deleteUser(id) {
    return this.change(`/users/${id}`, 'DELETE');
  },

  clearError() {
    this.notify({ error: null });
  },
};

/** The store as the shell uses it. `checked` settles when a stored token has been checked. */
export const authStore = {
  checked: store.checkAuth(),
  isAuthenticated: () => store.isAuthenticated,
  onAuthChange: (callback) => store.subscribe(callback),
  getUser: () => store.user,
  logout: () => store.logout(),
};

export default store;

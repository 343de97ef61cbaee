// Manages the authentication state
import { send, storeTokens, clearTokens } from '../api/client.js';

const store = {
  user: null,
  isAuthenticated: false,
  isLoading: false,
  error: null,
  listeners: [],

  // The tokens are only in localStorage, because the API client and other tabs also change them.
  get accessToken() {
    return localStorage.getItem('accessToken');
  },
  get refreshToken() {
    return localStorage.getItem('refreshToken');
  },

  /** Returns a function that cancels the subscription. */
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

  /** Returns an unsuccessful response instead of throwing an error. */
  async api(endpoint, method = 'GET', body = undefined) {
    try {
      return await (await send(endpoint, { method, body: JSON.stringify(body) })).json();
    } catch (error) {
      return { success: false, error: 'No response from the server<%backend.need%>' };
    }
  },

  /** Returns whether the request succeeded. Otherwise, `error` contains the reason. */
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

  /** Only administrators can do this. */
  register(data) {
    return this.change('/auth/register', 'POST', data, 'Registration failed');
  },

  /** If the server rejects the tokens, the API client deletes them. If the server is down, the user stays logged in. */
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

  /** If the password is empty, the user keeps the current one. */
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

/** `checked` resolves when a stored token has been checked. */
export const authStore = {
  checked: store.checkAuth(),
  isAuthenticated: () => store.isAuthenticated,
  onAuthChange: (callback) => store.subscribe(callback),
  getUser: () => store.user,
  logout: () => store.logout(),
};

export default store;

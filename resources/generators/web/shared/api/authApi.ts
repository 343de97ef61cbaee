import client, { NO_ANSWER, reasonOf } from './client';
%% if family.isVue
import { fromApiFieldName } from '@/config/api';
%% else
import { fromApiFieldName } from '../config/api';
%% end
import type { ApiResponse, LoginRequest, RegisterRequest, TokenResponse, User } from '../types/auth';

%% include convertFromApi.inc

/** Returns an unsuccessful response instead of throwing an error. `failure` is the default message. */
async function send<T>(request: Promise<{ data: ApiResponse }>, failure: string): Promise<ApiResponse<T>> {
  try {
    const body = (await request).data;
    return body.success ? { success: true, data: convertFromApi<T>(body.data) } : { success: false, error: body.error || failure };
  } catch (error) {
    return { success: false, error: reasonOf(error) ?? `${failure}. ${NO_ANSWER}` };
  }
}

export const authApi = {
  login: (credentials: LoginRequest) => send<TokenResponse>(client.post('/auth/login', credentials), 'Login failed'),
  logout: () => send<null>(client.post('/auth/logout'), 'Logout failed'),
  register: (data: RegisterRequest) => send<User>(client.post('/auth/register', data), 'Registration failed'),
  refresh: (refreshToken: string) => send<TokenResponse>(client.post('/auth/refresh', { refreshToken }), 'Token refresh failed'),
  me: () => send<User>(client.get('/auth/me'), 'Failed to get user'),
  forgotPassword: (email: string) => send<null>(client.post('/auth/forgot-password', { email }), 'Request failed'),
  resetPassword: (token: string, password: string) =>
    send<null>(client.post('/auth/reset-password', { token, password }), 'Password reset failed'),
  getUsers: () => send<User[]>(client.get('/users'), 'Failed to get users'),
  /** Returns all accounts, or only the user's own if the others are visible only to administrators. */
  async getVisibleUsers(): Promise<User[]> {
    const { data } = await authApi.getUsers();
    return data ?? [(await authApi.me()).data ?? []].flat();
  },
  /** If the password is empty, the user keeps the current one. */
  updateUser: (id: number, data: Partial<RegisterRequest>) =>
    send<User>(client.put(`/users/${id}`, { ...data, password: data.password || undefined }), 'Failed to update user'),
  deleteUser: (id: number) => send<null>(client.delete(`/users/${id}`), 'Failed to delete user'),
};

export default authApi;

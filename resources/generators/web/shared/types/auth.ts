%% if family.isSvelte
%% else
%% end
export interface User {
  id: number;
  email: string;
  username: string;
  role: 'admin' | 'user';
  createdAt: string;
}

export interface LoginRequest {
  email: string;
  password: string;
}

export interface RegisterRequest {
  email: string;
  username: string;
  password: string;
  role?: string;
}

export interface TokenResponse {
  accessToken: string;
  refreshToken: string;
  user: User;
}

export interface ApiResponse<T = unknown> {
  success: boolean;
  data?: T;
  error?: string;
  message?: string;
}
%% if family.isVue
%% elif family.isAngular
%% else

export interface AuthState {
  user: User | null;
  accessToken: string | null;
%% if family.isReact
  refreshToken: string | null;
%% end
  isAuthenticated: boolean;
  isLoading: boolean;
  error: string | null;
}
%% end

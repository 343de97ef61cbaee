export { authStore, isAuthenticated, isAdmin, user } from '$lib/stores/authStore';
export type { User, LoginRequest, RegisterRequest, TokenResponse, AuthState } from '$lib/types/auth';

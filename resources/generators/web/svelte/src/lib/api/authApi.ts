// Auth API - Re-exports auth functionality from the auth store
// Use authStore directly for most auth operations
export { authStore, isAuthenticated, isAdmin, user } from '$lib/stores/authStore';
export type { User, LoginRequest, RegisterRequest, TokenResponse, AuthState } from '$lib/types/auth';

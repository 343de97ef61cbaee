import { computed } from 'vue';
import { useAuthStore } from '@/stores/authStore';

/**
 * Composable for accessing authentication state and actions
 * Provides a convenient wrapper around the auth store
 */
export function useAuth() {
  const store = useAuthStore();
  return {
    // State
    user: computed(() => store.user),
    isAuthenticated: computed(() => store.isAuthenticated),
    isAdmin: computed(() => store.isAdmin),
    isLoading: computed(() => store.isLoading),
    error: computed(() => store.error),
    // Actions
    login: store.login,
    logout: store.logout,
    register: store.register,
    checkAuth: store.checkAuth,
    clearError: store.clearError,
  };
}

export default useAuth;

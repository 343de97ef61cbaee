import { computed } from 'vue';
import { useQuery } from '@tanstack/vue-query';
import { authApi } from '@/api/authApi';
import { namesOf } from '@/api/names';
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

/** Composable to know what the accounts are called */
export function useNamesOfUser() {
  return useQuery({ queryKey: ['accounts'], queryFn: authApi.getVisibleUsers, select: (users) => namesOf(users, [['username']]) });
}

export default useAuth;

import { computed } from 'vue';
import { useQuery } from '@tanstack/vue-query';
import { authApi } from '@/api/authApi';
import { namesOf } from '@/api/names';
import { useAuthStore } from '@/stores/authStore';

export function useAuth() {
  const store = useAuthStore();
  return {
    user: computed(() => store.user),
    isAuthenticated: computed(() => store.isAuthenticated),
    isAdmin: computed(() => store.isAdmin),
    isLoading: computed(() => store.isLoading),
    error: computed(() => store.error),
    login: store.login,
    logout: store.logout,
    register: store.register,
    checkAuth: store.checkAuth,
    clearError: store.clearError,
  };
}

/** Returns the names of the accounts that the user can see. */
export function useNamesOfUser() {
  return useQuery({ queryKey: ['accounts'], queryFn: authApi.getVisibleUsers, select: (users) => namesOf(users, [['username']]) });
}

export default useAuth;

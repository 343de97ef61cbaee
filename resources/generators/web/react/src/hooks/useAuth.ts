import { useEffect } from 'react';
import { useAuthStore } from '../stores/authStore';

export function useAuth() {
  const { user, isAuthenticated, isLoading, error, login, logout, checkAuth, clearError } = useAuthStore();

  useEffect(() => {
    const current = useAuthStore.getState();
    if (current.accessToken && !current.user && !current.isLoading) checkAuth();
  }, [checkAuth, isLoading]);

  return { user, isAuthenticated, isLoading, error, isAdmin: user?.role === 'admin', login, logout, checkAuth, clearError };
}

import { useEffect } from 'react';
import { useQuery } from '@tanstack/react-query';
import { authApi } from '../api/authApi';
import { namesOf } from '../api/names';
import { useAuthStore } from '../stores/authStore';
import type { User } from '../types/auth';

export function useAuth() {
  const { user, isAuthenticated, isLoading, error, login, logout, checkAuth, clearError } = useAuthStore();

  useEffect(() => {
    const current = useAuthStore.getState();
    if (current.accessToken && !current.user && !current.isLoading) checkAuth();
  }, [checkAuth, isLoading]);

  return { user, isAuthenticated, isLoading, error, isAdmin: user?.role === 'admin', login, logout, checkAuth, clearError };
}

const toNames = (users: User[]) => namesOf(users, [['username']]);

/** Returns the names of the accounts that the user can see. */
export function useNamesOfUser() {
  return useQuery({ queryKey: ['accounts'], queryFn: authApi.getVisibleUsers, select: toNames });
}

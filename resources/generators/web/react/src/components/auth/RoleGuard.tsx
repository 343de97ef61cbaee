import type { ReactNode } from 'react';
import { useAuthStore } from '../../stores/authStore';

interface Props {
  children: ReactNode;
  allowedRoles: ('admin' | 'user')[];
  fallback?: ReactNode;
}

export function RoleGuard({ children, allowedRoles, fallback = null }: Props) {
  const { user } = useAuthStore();
  return <>{user && allowedRoles.includes(user.role) ? children : fallback}</>;
}

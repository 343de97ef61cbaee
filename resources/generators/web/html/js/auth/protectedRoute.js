// Protected route helper - include at top of protected pages
import store, { authStore } from './authStore.js';

/** False when the visitor is being sent elsewhere. */
export async function requireAuth(requiredRole = null) {
  await authStore.checked;
  if (!store.isAuthenticated) {
    window.location.replace(`/login.html?redirect=${encodeURIComponent(window.location.pathname)}`);
    return false;
  }
  if (requiredRole && !hasRole([requiredRole])) {
    window.location.replace('/index.html');
    return false;
  }
  return true;
}

export function hasRole(roles) {
  return Boolean(store.user) && roles.includes(store.user.role);
}

export function showForRoles(elementId, roles) {
  const element = document.getElementById(elementId);
  if (element) element.style.display = hasRole(roles) ? '' : 'none';
}

export default { requireAuth, hasRole, showForRoles };

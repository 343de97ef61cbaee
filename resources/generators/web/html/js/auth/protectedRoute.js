// For pages that require a login
import store, { authStore } from './authStore.js';

/** Returns false if the visitor is redirected to another page. */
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

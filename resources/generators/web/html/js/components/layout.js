%% if app.hasAuth
// The sidebar and the layout of each page
import { authStore } from '../auth/authStore.js';
%% else
// The sidebar and the layout of each page
%% end
import { router } from '../router.js';
import { escapeHtml } from '../utils/formatters.js';

const byId = (id) => document.getElementById(id);

export function updateNavigation(navItems) {
  const nav = byId('nav-links');
  if (!nav) return;
  const link = ({ path, icon, label }) => `
    <a href="#${escapeHtml(path)}" class="flex items-center gap-3 rounded-lg px-4 py-2 text-gray-300 hover:bg-gray-700 hover:text-white">
      <span class="text-lg">${escapeHtml(icon)}</span>
      <span class="truncate">${escapeHtml(label)}</span>
    </a>`;
  nav.innerHTML = navItems.map(link).join('');
  router.updateActiveNav(router.getCurrentPath());
}

export function setPageTitle(title) {
  if (byId('page-title')) byId('page-title').textContent = title;
  document.title = title;
}

export function getContentContainer() {
  return byId('content');
}

/**
 * Shows a spinner, and returns the element for the page's content. Each page has its own element, so a late response
 * can't replace the next page.
 */
export function showPageLoading() {
  const page = document.createElement('div');
  page.innerHTML = '<div class="flex h-64 items-center justify-center"><div class="spinner spinner-lg"></div></div>';
  const container = getContentContainer();
  if (container) {
    container.textContent = '';
    container.appendChild(page);
  }
  return page;
}

/** Empty, because the page's content replaces the spinner. */
export function hidePageLoading() {}

// Remembers where each list was left: the query string with the page, and the scroll position
const places = new Map();
const currentQuery = () => window.location.hash.replace(/^[^?]*/, '');

/** Call this when you open a record, the form for a new one, or another page of the list. */
export function leaveList(path) {
  places.set(path, { query: currentQuery(), top: window.scrollY });
  window.history.replaceState({ top: window.scrollY }, ''); // for the browser's Back button
}

/** Returns the path of a list, with the page on which it was left. */
export const pathToList = (path) => path + (places.has(path) ? places.get(path).query : '');

/** Call this when a page of the list is shown. */
export function returnToList(path) {
  const place = places.get(path);
  const { top } = window.history.state || (place && place.query === currentQuery() ? place : { top: 0 });
  window.scrollTo(0, top);
}

/** Calls `load` whenever the user returns to the page, because the data may have changed in the meantime. */
export function loadOnReturn(page, load) {
  const onFocus = () => (page.isConnected ? load() : window.removeEventListener('focus', onFocus));
  window.addEventListener('focus', onFocus);
}

// On phones, this may be the only event that fires when the user returns to the browser.
document.addEventListener('visibilitychange', () => document.hidden || window.dispatchEvent(new Event('focus')));

export function errorBox(message) {
  return `<div class="break-words rounded-lg border border-red-200 bg-red-50 p-4 text-red-700">${escapeHtml(message)}</div>`;
}

export function initMobileMenu() {
  const [button, sidebar, overlay] = ['mobile-menu-btn', 'sidebar', 'mobile-overlay'].map(byId);
  if (!button || !sidebar || !overlay) return;
  const setClosed = (isClosed) => {
    sidebar.classList.toggle('-translate-x-full', isClosed);
    overlay.classList.toggle('hidden', isClosed);
  };
  button.addEventListener('click', () => setClosed(!overlay.classList.contains('hidden')));
  overlay.addEventListener('click', () => setClosed(true));
  sidebar.addEventListener('click', (event) => event.target.closest('a') && setClosed(true));
}
%% if app.hasAuth

export function updateUserInfo() {
  const user = authStore.getUser();
  if (user && byId('user-info')) byId('user-info').textContent = user.email || '';
}

export function initLogout() {
  if (byId('logout-btn')) byId('logout-btn').addEventListener('click', () => authStore.logout());
}

export function toggleSidebar(isAuthenticated) {
  const [sidebar, main] = ['sidebar', 'main-content'].map(byId);
  if (!sidebar || !main) return;
  sidebar.classList.toggle('hidden', !isAuthenticated);
  main.classList.toggle('md:ml-64', isAuthenticated);
}
%% end

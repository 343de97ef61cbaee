%% if app.hasAuth
import { router } from './router.js';
import { updateNavigation, initMobileMenu, initLogout, updateUserInfo, toggleSidebar, getContentContainer, setPageTitle } from './components/layout.js';
import { authStore } from './auth/authStore.js';
%% else
import { router } from './router.js';
import { updateNavigation, initMobileMenu, getContentContainer, setPageTitle } from './components/layout.js';
%% end
%% if app.hasDashboard
import { renderDashboard } from './pages/dashboard.js';
%% end
%% if board
import { renderBoard } from './pages/board.js';
%% end
%% for entity in entities
import { render<%entity.name%>List } from './pages/<%entity.lower%>List.js';
import { render<%entity.name%>Detail } from './pages/<%entity.lower%>Detail.js';
import { render<%entity.name%>Form } from './pages/<%entity.lower%>Form.js';
%% end
%% if app.hasAuth

const publicRoutes = ['/login', '/forgot-password', '/reset-password'];

/** Opens a page that has its own HTML file, and passes on the query string after the hash. */
function openDocument(path) {
  window.location.replace(`${path}.html${window.location.hash.replace(/^[^?]*/, '')}`);
}

router.addProtectedRoute = (path, handler) =>
  router.addRoute(path, async (params) => {
    await authStore.checked;
    if (authStore.isAuthenticated()) handler(params);
    else window.location.replace(`/login.html?redirect=${encodeURIComponent(`/index.html${window.location.hash}`)}`);
  });

function showAuthState() {
  toggleSidebar(authStore.isAuthenticated());
  updateUserInfo();
}
%% end

function init() {
%% if app.hasAuth
  authStore.onAuthChange(showAuthState);
  showAuthState();

%% end
  const navItems = [
%% if app.hasDashboard
    { path: '/', label: 'Dashboard', icon: '📊' },
%% end
%% if board
    { path: '/board', label: 'Board', icon: '📋' },
%% end
%% for entity in entities
    { path: '<%entity.page%>', label: '<%entity.plural|js%>', icon: '📝' },
%% end
%% if app.hasAuth
    { path: '/settings', label: 'Settings', icon: '⚙️' },
%% end
  ];
  updateNavigation(navItems);

  initMobileMenu();
%% if app.hasAuth
  initLogout();
%% end

%% if app.hasAuth
  for (const path of publicRoutes) router.addRoute(path, () => openDocument(path));
  router.addProtectedRoute('/settings', () => openDocument('/settings'));
  const addRoute = router.addProtectedRoute;
%% else
  const addRoute = router.addRoute.bind(router);
%% end
%% if app.hasDashboard
  addRoute('/', () => renderDashboard());
%% elif firstEntity
  addRoute('/', () => render<%firstEntity.name%>List());
%% end
%% if board
  addRoute('/board', () => renderBoard());
%% end
%% for entity in entities
  addRoute('<%entity.page%>', () => render<%entity.name%>List());
  addRoute('<%entity.page%>/new', () => render<%entity.name%>Form());
  addRoute('<%entity.page%>/:id', (params) => render<%entity.name%>Detail(params.id));
  addRoute('<%entity.page%>/:id/edit', (params) => render<%entity.name%>Form(params.id));
%% end

  router.setNotFound(() => {
    setPageTitle('Page not found');
    getContentContainer().innerHTML = `
      <div class="space-y-4 py-16 text-center">
        <h1 class="text-6xl font-bold text-gray-300">404</h1>
        <p class="text-gray-600">Page not found</p>
        <a href="#/" class="inline-block text-primary-600 hover:underline">Go to Dashboard</a>
      </div>`;
  });
}

init();

import { createRouter, createWebHistory } from 'vue-router';
%% if app.hasAuth
import { useAuthStore } from '@/stores/authStore';
%% else
%% if app.hasDashboard
import DashboardView from '@/views/DashboardView.vue';
%% end
%% for entity in entities
import <%entity.name%>ListView from '@/views/<%entity.name%>ListView.vue';
import <%entity.name%>DetailView from '@/views/<%entity.name%>DetailView.vue';
import <%entity.name%>FormView from '@/views/<%entity.name%>FormView.vue';
%% end
%% end

const router = createRouter({
  history: createWebHistory(import.meta.env.BASE_URL),
  routes: [
%% if app.hasAuth
    { path: '/login', name: 'login', component: () => import('@/views/LoginView.vue'), meta: { requiresGuest: true } },
    { path: '/forgot-password', name: 'forgot-password', component: () => import('@/views/ForgotPasswordView.vue'), meta: { requiresGuest: true } },
    { path: '/reset-password', name: 'reset-password', component: () => import('@/views/ResetPasswordView.vue'), meta: { requiresGuest: true } },
%% if app.hasDashboard
    { path: '/', name: 'dashboard', component: () => import('@/views/DashboardView.vue'), meta: { requiresAuth: true } },
%% elif entities
    { path: '/', name: 'home', component: () => import('@/views/<%firstEntity.name%>ListView.vue'), meta: { requiresAuth: true } },
%% end
%% for entity in entities
    { path: '<%entity.page%>', name: '<%entity.lower%>-list', component: () => import('@/views/<%entity.name%>ListView.vue'), meta: { requiresAuth: true } },
    { path: '<%entity.page%>/new', name: '<%entity.lower%>-create', component: () => import('@/views/<%entity.name%>FormView.vue'), meta: { requiresAuth: true } },
    { path: '<%entity.page%>/:id', name: '<%entity.lower%>-detail', component: () => import('@/views/<%entity.name%>DetailView.vue'), meta: { requiresAuth: true } },
    { path: '<%entity.page%>/:id/edit', name: '<%entity.lower%>-edit', component: () => import('@/views/<%entity.name%>FormView.vue'), meta: { requiresAuth: true } },
%% end
    { path: '/settings', name: 'settings', component: () => import('@/views/SettingsView.vue'), meta: { requiresAuth: true } },
%% else
%% if app.hasDashboard
    { path: '/', name: 'dashboard', component: DashboardView },
%% elif entities
    { path: '/', name: 'home', component: <%firstEntity.name%>ListView },
%% end
%% for entity in entities
    { path: '<%entity.page%>', name: '<%entity.lower%>-list', component: <%entity.name%>ListView },
    { path: '<%entity.page%>/new', name: '<%entity.lower%>-create', component: <%entity.name%>FormView },
    { path: '<%entity.page%>/:id', name: '<%entity.lower%>-detail', component: <%entity.name%>DetailView },
    { path: '<%entity.page%>/:id/edit', name: '<%entity.lower%>-edit', component: <%entity.name%>FormView },
%% end
%% end
    { path: '/:pathMatch(.*)*', name: 'not-found', component: () => import('@/views/NotFoundView.vue') },
  ],
});
%% if app.hasAuth

let firstCheck: Promise<void> | undefined;

router.beforeEach(async (to) => {
  const authStore = useAuthStore();
  // After a reload, there's a token, but no user yet. Wait only for the first check, because the server may be down.
  if (authStore.accessToken && !authStore.user) {
    const check = authStore.checkAuth();
    await (firstCheck ??= check);
  }

  if (to.meta.requiresGuest && authStore.isAuthenticated) return '/';
  if (to.meta.requiresAuth && !authStore.isAuthenticated) return { name: 'login', query: { redirect: to.fullPath } };
});
%% end

export default router;

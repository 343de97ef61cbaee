%% if app.hasAuth
import { Routes, Route, NavLink, Outlet, useLocation } from 'react-router-dom';
import { useEffect, useState } from 'react';
import { ToastContainer } from 'react-toastify';
import { useAuthStore } from './stores/authStore';
import ProtectedRoute from './components/auth/ProtectedRoute';
import LoginPage from './pages/LoginPage';
import ForgotPasswordPage from './pages/ForgotPasswordPage';
import ResetPasswordPage from './pages/ResetPasswordPage';
import SettingsPage from './pages/SettingsPage';
%% else
import { Routes, Route, NavLink, useLocation } from 'react-router-dom';
import { ToastContainer } from 'react-toastify';
%% end
%% if app.hasDashboard
import DashboardPage from './pages/DashboardPage';
%% end
%% for entity in entities
import <%entity.name%>ListPage from './pages/<%entity.name%>ListPage';
import <%entity.name%>DetailPage from './pages/<%entity.name%>DetailPage';
import <%entity.name%>FormPage from './pages/<%entity.name%>FormPage';
%% end

%% include shared/ui/navItems.inc

const linkClasses = ({ isActive }: { isActive: boolean }) =>
  `flex items-center gap-3 px-3 py-2 rounded-lg ${isActive ? 'bg-blue-600 text-white' : 'text-gray-300 hover:bg-gray-700'}`;

function Sidebar() {
%% if app.hasAuth
  const { user, logout } = useAuthStore();
%% end
  return (
    <aside className="flex flex-wrap items-center gap-2 shrink-0 bg-gray-800 p-4 text-white md:sticky md:top-0 md:h-screen md:w-64 md:overflow-y-auto md:flex-col md:flex-nowrap md:items-stretch">
      <h1 className="min-w-0 flex-1 break-words text-xl font-bold md:mb-6 md:flex-none"><%app.name|jsx%></h1>
      <nav className="flex w-full gap-1 overflow-x-auto whitespace-nowrap max-md:order-last md:flex-1 md:flex-col md:whitespace-normal [overflow-wrap:anywhere]">
        {navItems.map((item) => (
          <NavLink key={item.path} to={item.path} className={linkClasses}>
            <span>{item.icon}</span>
            <span>{item.label}</span>
          </NavLink>
        ))}
      </nav>
%% if app.hasAuth
      <div className="border-gray-700 md:mt-4 md:border-t md:pt-4">
        <p className="max-md:hidden px-3 text-sm text-gray-400 truncate">{user?.email}</p>
        <button onClick={logout} className={`w-full ${linkClasses({ isActive: false })}`}>
          <span>🚪</span>
          <span>Logout</span>
        </button>
      </div>
%% end
    </aside>
  );
}

%% if app.hasAuth
export default function App() {
  const { checkAuth } = useAuthStore();
  const [isChecked, setChecked] = useState(false);

  useEffect(() => {
    checkAuth().finally(() => setChecked(true));
  }, [checkAuth]);

  if (!isChecked) return <div className="flex min-h-screen items-center justify-center text-gray-500">Loading...</div>;

  return (
    <>
      <Routes>
        <Route path="/login" element={<LoginPage />} />
        <Route path="/forgot-password" element={<ForgotPasswordPage />} />
        <Route path="/reset-password" element={<ResetPasswordPage />} />
        <Route element={<ProtectedRoute />}>
          <Route element={<AuthenticatedLayout />}>
            %% include routes.inc
          </Route>
        </Route>
      </Routes>
      <ToastContainer position="bottom-right" autoClose={3000} />
    </>
  );
}

function AuthenticatedLayout() {
  const { pathname } = useLocation(); // used as a key, so that a form never shows another record's text
  return (
    <div className="flex min-h-screen bg-gray-100 max-md:flex-col">
      <Sidebar />
      <main className="flex-1 p-6 overflow-auto">
        <Outlet key={pathname} />
      </main>
    </div>
  );
}
%% else
export default function App() {
  const { pathname } = useLocation(); // used as a key, so that a form never shows another record's text
  return (
    <div className="flex min-h-screen bg-gray-100 max-md:flex-col">
      <Sidebar />
      <main className="flex-1 p-6 overflow-auto">
        <Routes key={pathname}>
          %% include routes.inc
        </Routes>
      </main>
      <ToastContainer position="bottom-right" autoClose={3000} />
    </div>
  );
}
%% end

function NotFound() {
  return (
    <div className="flex flex-col items-center gap-3 py-24">
      <h1 className="text-5xl font-bold text-gray-800">404</h1>
      <p className="text-gray-600">Page not found</p>
      <NavLink to="/" className="text-blue-600 hover:underline">Go back to Dashboard</NavLink>
    </div>
  );
}

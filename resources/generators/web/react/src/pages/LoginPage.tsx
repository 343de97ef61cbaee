import { useEffect } from 'react';
import { Link, useLocation, useNavigate } from 'react-router-dom';
import { LoginForm } from '../components/auth/LoginForm';
import { pageAfterLogin } from '../components/unsavedForm';
import { useAuthStore } from '../stores/authStore';

export default function LoginPage() {
  const { isAuthenticated } = useAuthStore();
  const navigate = useNavigate();
  const from = useLocation().state?.from ?? pageAfterLogin();

  useEffect(() => {
    if (isAuthenticated) navigate(from, { replace: true });
  }, [isAuthenticated, from, navigate]);

  return (
    <div className="flex min-h-screen items-center justify-center p-4">
      <div className="w-full max-w-md space-y-4 rounded-lg bg-white p-8 text-center shadow">
%% if app.name
        <h1 className="break-words text-2xl font-bold"><%app.name|jsx%></h1>
%% else
        <h1 className="text-2xl font-bold">your account</h1>
%% end
        <p className="text-gray-600">Sign in to your account</p>
        <LoginForm />
        <Link to="/forgot-password" className="block text-sm text-blue-600 hover:underline">Forgot your password?</Link>
      </div>
    </div>
  );
}

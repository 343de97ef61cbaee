import { useState, type FormEvent } from 'react';
import { useAuthStore } from '../../stores/authStore';
import Button from '../ui/Button';
import Input from '../ui/Input';

export function LoginForm({ onSuccess }: { onSuccess?: () => void }) {
  const { login, isLoading, error, clearError } = useAuthStore();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');

  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    clearError();
    await login({ email, password });
    if (useAuthStore.getState().isAuthenticated) onSuccess?.();
  };

  return (
    <form onSubmit={handleSubmit} className="space-y-4">
      {error && <p className="rounded-lg bg-red-50 p-3 text-sm text-red-700">{error}</p>}
      <Input label="Email" type="email" required placeholder="you@example.com" value={email} onChange={(e) => setEmail(e.target.value)} />
      <Input label="Password" type="password" required placeholder="Enter your password" value={password} onChange={(e) => setPassword(e.target.value)} />
      <Button type="submit" disabled={isLoading} className="w-full">{isLoading ? 'Signing in...' : 'Sign in'}</Button>
    </form>
  );
}

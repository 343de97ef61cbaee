import { useState, type FormEvent } from 'react';
import { Link, useSearchParams } from 'react-router-dom';
import { authApi } from '../api/authApi';
import Button from '../components/ui/Button';
import Input from '../components/ui/Input';

export default function ResetPasswordPage() {
  const token = useSearchParams()[0].get('token');
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [error, setError] = useState('');
  const [stage, setStage] = useState<'open' | 'sending' | 'done'>('open');

  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    if (password !== confirmation) return setError('Passwords do not match');
    if (password.length < 8) return setError('Password must be at least 8 characters');
    if (!token) return setError('Invalid reset link');
    setStage('sending');
    const result = await authApi.resetPassword(token, password);
    setError(result.success ? '' : result.error || 'Failed to reset password');
    setStage(result.success ? 'done' : 'open');
  };

  return (
    <div className="flex min-h-screen items-center justify-center p-4">
      <div className="w-full max-w-md space-y-4 rounded-lg bg-white p-8 text-center shadow">
        {!token ? (
          <>
            <p className="text-red-700">Invalid or missing reset token.</p>
            <Link to="/forgot-password" className="block text-blue-600 hover:underline">Request a new reset link</Link>
          </>
        ) : stage === 'done' ? (
          <>
            <p>Your password has been reset successfully.</p>
            <Link to="/login" className="block text-blue-600 hover:underline">Sign in with your new password</Link>
          </>
        ) : (
          <form onSubmit={handleSubmit} className="space-y-4">
            <h1 className="text-2xl font-bold">Set new password</h1>
            {error && <p className="rounded-lg bg-red-50 p-3 text-sm text-red-700">{error}</p>}
            <Input label="New password" type="password" required minLength={8} value={password} onChange={(e) => setPassword(e.target.value)} />
            <Input label="Confirm new password" type="password" required value={confirmation} onChange={(e) => setConfirmation(e.target.value)} />
            <Button type="submit" disabled={stage === 'sending'} className="w-full">{stage === 'sending' ? 'Resetting...' : 'Reset password'}</Button>
          </form>
        )}
      </div>
    </div>
  );
}

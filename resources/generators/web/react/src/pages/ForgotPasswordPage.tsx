import { useState, type FormEvent } from 'react';
import { Link } from 'react-router-dom';
import { authApi } from '../api/authApi';
import Button from '../components/ui/Button';
import Input from '../components/ui/Input';

export default function ForgotPasswordPage() {
  const [email, setEmail] = useState('');
  const [error, setError] = useState('');
  const [stage, setStage] = useState<'open' | 'sending' | 'sent'>('open');

  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    setStage('sending');
    const result = await authApi.forgotPassword(email);
    setError(result.error ?? '');
    setStage(result.success ? 'sent' : 'open');
  };

  return (
    <div className="flex min-h-screen items-center justify-center p-4">
      <div className="w-full max-w-md space-y-4 rounded-lg bg-white p-8 text-center shadow">
        <h1 className="text-2xl font-bold">Reset your password</h1>
        {stage === 'sent' ? (
          <p className="text-gray-600">If an account exists with this email, a password reset link has been sent.</p>
        ) : (
          <form onSubmit={handleSubmit} className="space-y-4">
            <p className="text-gray-600">Enter your email address and we'll send you a link to reset your password.</p>
            {error && <p className="rounded-lg bg-red-50 p-3 text-sm text-red-700">{error}</p>}
            <Input label="Email address" type="email" required value={email} onChange={(e) => setEmail(e.target.value)} />
            <Button type="submit" disabled={stage === 'sending'} className="w-full">{stage === 'sending' ? 'Sending...' : 'Send reset link'}</Button>
          </form>
        )}
        <Link to="/login" className="block text-sm text-blue-600 hover:underline">Back to login</Link>
      </div>
    </div>
  );
}

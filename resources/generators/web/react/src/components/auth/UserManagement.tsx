import { useEffect, useState, type FormEvent } from 'react';
import { authApi } from '../../api/authApi';
import { useAuthStore } from '../../stores/authStore';
import type { User } from '../../types/auth';
import Button from '../ui/Button';
import Input from '../ui/Input';
import Table from '../ui/Table';

const blank = { email: '', username: '', password: '', role: 'user' };

export function RoleBadge({ role }: { role?: string }) {
  const colors = role === 'admin' ? 'bg-purple-100 text-purple-800' : 'bg-gray-100 text-gray-800';
  return <span className={`rounded-full px-2 py-1 text-xs font-medium ${colors}`}>{role}</span>;
}

export function UserManagement() {
  const ownId = useAuthStore((state) => state.user?.id);
  const [users, setUsers] = useState<User[]>();
  const [error, setError] = useState<string>();
  const [isOpen, setOpen] = useState(false);
  const [edited, setEdited] = useState<User>();
  const [form, setForm] = useState(blank);

  const load = async () => {
    const result = await authApi.getUsers();
    setUsers(result.data ?? []);
    setError(result.success ? undefined : result.error || 'Failed to fetch users');
  };
  useEffect(() => void load(), []);

  const showForm = (open: boolean, user?: User) => {
    setOpen(open);
    setEdited(user);
    setForm(user ? { email: user.email, username: user.username, password: '', role: user.role } : blank);
  };

  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    const result = await (edited ? authApi.updateUser(edited.id, form) : authApi.register(form));
    if (!result.success) return setError(result.error || (edited ? 'Failed to update user' : 'Failed to create user'));
    showForm(false);
    await load();
  };

  const handleDelete = async (user: User) => {
    if (!window.confirm('Are you sure you want to delete this user?')) return;
    const result = await authApi.deleteUser(user.id);
    if (result.success) await load();
    else setError(result.error || 'Failed to delete user');
  };

  const bind = (name: keyof typeof blank) => ({
    name,
    value: form[name],
    onChange: (event: { target: { value: string } }) => setForm({ ...form, [name]: event.target.value }),
  });

  const actions = (user: User) => (
    <div className="flex gap-3">
      <button onClick={() => showForm(true, user)} className="text-blue-600 hover:underline">Edit</button>
      {user.id !== ownId && <button onClick={() => handleDelete(user)} className="text-red-600 hover:underline">Delete</button>}
    </div>
  );

  if (!users) return <p className="text-gray-500">Loading users...</p>;

  return (
    <div className="space-y-4">
      <div className="flex items-center justify-between">
        <h2 className="text-lg font-semibold">User Management</h2>
        <Button onClick={() => showForm(!isOpen)}>{isOpen ? 'Cancel' : 'Add User'}</Button>
      </div>
      {error && <p className="rounded-lg bg-red-50 p-3 text-sm text-red-700">{error}</p>}
      {isOpen && (
        <form onSubmit={handleSubmit} className="max-w-md space-y-3 rounded-lg bg-gray-50 p-4">
          <h3 className="font-medium">{edited ? 'Edit User' : 'Add New User'}</h3>
          <Input label="Email" type="email" required {...bind('email')} />
          <Input label="Username" required {...bind('username')} />
          <Input type="password" autoComplete="new-password" required={!edited} placeholder={edited ? 'New password (leave blank to keep)' : 'Password'} {...bind('password')} />
          <select aria-label="Role" className="block w-full rounded-lg border border-gray-300 bg-white px-3 py-2 sm:text-sm" {...bind('role')}>
            <option value="user">User</option>
            <option value="admin">Admin</option>
          </select>
          <Button type="submit">{edited ? 'Update User' : 'Create User'}</Button>
        </form>
      )}
      <Table
        data={users}
        keyExtractor={(user) => user.id}
        columns={[
          { key: 'email', header: 'Email' },
          { key: 'username', header: 'Username' },
          { key: 'role', header: 'Role', render: (user) => <RoleBadge role={user.role} /> },
          { key: 'actions', header: 'Actions', render: actions },
        ]}
      />
    </div>
  );
}

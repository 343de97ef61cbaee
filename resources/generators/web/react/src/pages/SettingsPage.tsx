import { LogoutButton } from '../components/auth/LogoutButton';
import { RoleGuard } from '../components/auth/RoleGuard';
import { RoleBadge, UserManagement } from '../components/auth/UserManagement';
import PageLayout from '../components/PageLayout';
import { useAuthStore } from '../stores/authStore';

export default function SettingsPage() {
  const { user } = useAuthStore();
  return (
    <PageLayout title="Settings">
      <section className="space-y-2 break-words rounded-lg bg-white p-6 shadow">
        <h2 className="text-lg font-semibold">Profile</h2>
        <p><span className="text-gray-500">Email:</span> {user?.email}</p>
        <p><span className="text-gray-500">Username:</span> {user?.username}</p>
        <p><span className="text-gray-500">Role:</span> <RoleBadge role={user?.role} /></p>
        <LogoutButton className="underline" />
      </section>
      <RoleGuard allowedRoles={['admin']}>
        <section className="rounded-lg bg-white p-6 shadow">
          <UserManagement />
        </section>
      </RoleGuard>
    </PageLayout>
  );
}

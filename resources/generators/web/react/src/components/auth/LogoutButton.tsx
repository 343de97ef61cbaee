import { useNavigate } from 'react-router-dom';
import { useAuthStore } from '../../stores/authStore';

export function LogoutButton({ className = '' }: { className?: string }) {
  const { logout } = useAuthStore();
  const navigate = useNavigate();
  return (
    <button onClick={() => logout().then(() => navigate('/login'))} className={`text-gray-600 hover:text-gray-900 ${className}`}>
      Logout
    </button>
  );
}

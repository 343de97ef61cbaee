import type { ReactNode } from 'react';
import { NavLink } from 'react-router-dom';

export interface NavItem {
  label: string;
  to: string;
  icon?: ReactNode;
}

interface Props {
  title?: string;
  navItems?: NavItem[];
  collapsed?: boolean;
  onToggle?: () => void;
}

const linkClasses = ({ isActive }: { isActive: boolean }) =>
  `flex items-center gap-3 rounded-lg px-3 py-2 ${isActive ? 'bg-blue-600 text-white' : 'text-gray-300 hover:bg-gray-800 hover:text-white'}`;

export function Sidebar({ title = 'App', navItems = [], collapsed = false, onToggle }: Props) {
  return (
    <aside className={`flex flex-col bg-gray-900 text-white transition-all duration-300 ${collapsed ? 'w-16' : 'w-64'}`}>
      <div className="p-4 text-xl font-bold">{collapsed ? [...title][0] : <h1 className="truncate">{title}</h1>}</div>
      <nav className="flex-1 space-y-1 overflow-y-auto p-2">
        {navItems.map(({ label, to, icon }) => (
          <NavLink key={to} to={to} className={linkClasses}>
            {icon}
            {!collapsed && <span>{label}</span>}
          </NavLink>
        ))}
      </nav>
      {onToggle && <button onClick={onToggle} className="p-4 text-gray-400 hover:text-white">{collapsed ? '»' : '«'}</button>}
    </aside>
  );
}

export default Sidebar;

import type { ReactNode } from 'react';

interface Props {
  title?: string;
  showBackButton?: boolean;
  onBack?: () => void;
  actions?: ReactNode;
  titleSlot?: ReactNode;
}

export function Header({ title, showBackButton = false, onBack, actions, titleSlot }: Props) {
  return (
    <header className="flex items-center justify-between border-b border-gray-200 bg-white px-6 py-4 shadow-sm">
      <div className="flex items-center gap-4">
        {showBackButton && <button onClick={onBack} aria-label="Back" className="text-2xl text-gray-500">‹</button>}
        {title && <h1 className="text-xl font-semibold">{title}</h1>}
        {titleSlot}
      </div>
      <div className="flex items-center gap-2">{actions}</div>
    </header>
  );
}

export default Header;

%% include element.inc

export function createSidebar({ title = 'App', navItems = [], collapsed = false, onToggle = () => {} } = {}) {
  const aside = document.createElement('aside');

  function setCollapsed(isCollapsed) {
    aside.className = `bg-gray-900 text-white flex flex-col transition-all duration-300 ${isCollapsed ? 'w-16' : 'w-64'}`;
    aside.textContent = '';
    aside.appendChild(element('div', 'truncate border-b border-gray-700 p-4 text-xl font-bold', isCollapsed ? title.charAt(0) : title));
    const nav = aside.appendChild(element('nav', 'flex-1 space-y-1 p-2'));
    for (const { href, label, icon } of navItems) {
      const isActive = `${window.location.pathname}/`.startsWith(`${href}/`);
      const link = nav.appendChild(element('a', `flex gap-3 rounded-lg px-3 py-2 ${isActive ? 'bg-blue-600 text-white' : 'text-gray-300 hover:bg-gray-800'}`));
      link.href = href;
      if (icon) link.appendChild(element('span', '', icon));
      if (!isCollapsed) link.appendChild(element('span', '', label));
    }
    const toggle = aside.appendChild(element('button', 'border-t border-gray-700 p-4 hover:bg-gray-800', isCollapsed ? '»' : '«'));
    toggle.id = 'sidebar-toggle';
    toggle.addEventListener('click', () => onToggle());
  }

  setCollapsed(collapsed);
  return { element: aside, setCollapsed };
}

export default { createSidebar };

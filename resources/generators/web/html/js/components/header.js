%% include element.inc

export function createHeader({ title = '', showBackButton = false, onBack = () => window.history.back(), actionsHtml = '' } = {}) {
  const header = element('header', 'flex items-center gap-4 border-b border-gray-200 bg-white px-6 py-4');
  if (showBackButton) {
    const back = header.appendChild(element('button', 'text-2xl text-gray-500 hover:text-gray-700', '‹'));
    back.id = 'header-back';
    back.addEventListener('click', () => onBack());
  }
  if (title) header.appendChild(element('h1', 'text-xl font-semibold', title));
  header.appendChild(element('div', 'ml-auto flex items-center gap-2')).innerHTML = actionsHtml;
  return header;
}

export default { createHeader };

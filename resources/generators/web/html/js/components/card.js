const paddings = new Map([['none', ''], ['sm', 'p-3'], ['md', 'p-4'], ['lg', 'p-6']]);

%% include element.inc

function section(marker, className, content) {
  const box = element('div', className);
  box.setAttribute(marker, '');
  if (typeof content === 'string') box.innerHTML = content;
  else if (content) box.appendChild(content);
  return box;
}

export class Card {
  /** `content` and `footer` can be HTML or elements. */
  static create({ title = '', subtitle = '', padding = 'md', hoverable = false, content = null, footer = null } = {}) {
    const card = element('div', `overflow-hidden rounded-lg bg-white shadow ${hoverable ? 'cursor-pointer transition-shadow hover:shadow-lg' : ''}`);
    if (title) {
      const header = card.appendChild(element('div', 'border-b border-gray-200 px-4 py-3'));
      header.appendChild(element('h3', 'text-lg font-semibold', title));
      if (subtitle) header.appendChild(element('p', 'text-sm text-gray-500', subtitle));
    }
    card.appendChild(section('data-card-body', paddings.get(paddings.has(padding) ? padding : 'md'), content));
    if (footer) card.appendChild(section('data-card-footer', 'border-t border-gray-200 bg-gray-50 px-4 py-3', footer));
    return card;
  }
}

import { escapeHtml, formatBoolean, formatDate, formatValue } from '../utils/formatters.js';

// Match the whole text, because a title may start with a date.
const DATE = /^\d{4}-\d{2}-\d{2}([T ][\d:.]+(Z|[+-][\d:]+)?)?$/;

function cellText(column, row) {
  const value = row[column.key];
  if (column.format) return formatValue(column.format(value, row));
  if (typeof value === 'boolean') return formatBoolean(value);
  const isDate = value instanceof Date || (typeof value === 'string' && DATE.test(value));
  return isDate ? formatDate(value) : formatValue(value);
}

function tableHtml(columns, data, actions) {
  const button = (row, { name, label, color }) =>
    `<button data-id="${escapeHtml(row.id)}" data-action="${name}" class="hover:underline ${color}">${label}</button>`;
  const cells = (row) =>
    columns.map((column) => `<td data-label="${escapeHtml(column.label)}"><div>${escapeHtml(cellText(column, row))}</div></td>`).join('') +
    (actions.length ? `<td>${actions.map((action) => button(row, action)).join('')}</td>` : '');
  return `
    <div class="table-wrapper">
      <table class="records ${actions.length ? 'with-buttons' : ''}">
        <thead>
          <tr>
            ${columns.map((column) => `<th>${escapeHtml(column.label)}</th>`).join('')}
            ${actions.length ? '<th>Actions</th>' : ''}
          </tr>
        </thead>
        <tbody>${data.map((row) => `<tr>${cells(row)}</tr>`).join('')}</tbody>
      </table>
    </div>`;
}

export function renderTable({ columns, data, container, onView, onEdit, onDelete, emptyMessage = 'No items found', loading = false }) {
  const actions = [
    { name: 'view', label: 'View', color: 'text-primary-600', run: onView },
    { name: 'edit', label: 'Edit', color: 'text-gray-600', run: onEdit },
    { name: 'delete', label: 'Delete', color: 'text-red-600', run: onDelete },
  ].filter((action) => action.run);

  let content;
  if (loading) content = '<div class="flex justify-center p-8"><div class="spinner spinner-lg"></div></div>';
  else if (!data || !data.length) content = `<p class="p-8 text-center text-gray-500">${escapeHtml(emptyMessage)}</p>`;
  else content = tableHtml(columns, data, actions);
  container.innerHTML = `<div class="overflow-hidden rounded-lg bg-white shadow">${content}</div>`;

  // The next time the table is rendered, this element and its listener are replaced.
  container.firstElementChild.addEventListener('click', (event) => {
    const button = event.target.closest('[data-action]');
    if (button) actions.find((action) => action.name === button.dataset.action).run(button.dataset.id);
  });
}

/** Adds links to the previous and the next page of a list, unless it has only one. */
export function renderPageLinks({ container, page, path, onLeave }) {
  if (page.count < 2) return;
  const { number, count, range } = page;
  const links = document.createElement('nav');
  links.className = 'pages';
  links.innerHTML = `
    ${number > 1 ? `<a href="#${escapeHtml(path)}?page=${number - 1}" rel="prev">Previous</a>` : ''}
    <span>${range}</span>
    ${number < count ? `<a href="#${escapeHtml(path)}?page=${number + 1}" rel="next">Next</a>` : ''}`;
  for (const link of links.querySelectorAll('a')) link.addEventListener('click', onLeave);
  container.appendChild(links);
}

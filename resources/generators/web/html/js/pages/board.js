// A Kanban board
import { setPageTitle, showPageLoading, loadOnReturn, errorBox } from '../components/layout.js';
import { showSuccess, showError } from '../components/toast.js';
import { <%board.lower%>Api } from '../api/<%board.lower%>Api.js';
import { loadNames, nameOf } from '../api/names.js';
import { router } from '../router.js';
import { escapeHtml, formatDate, formatValue } from '../utils/formatters.js';

export const COLUMNS = [
  { id: 'todo', title: 'To Do', color: 'bg-gray-400' },
  { id: 'in_progress', title: 'In Progress', color: 'bg-blue-500' },
  { id: 'review', title: 'Review', color: 'bg-yellow-500' },
  { id: 'done', title: 'Done', color: 'bg-green-500' },
];
const PRIORITIES = new Map([
  ['high', 'bg-red-100 text-red-700'],
  ['medium', 'bg-yellow-100 text-yellow-700'],
  ['low', 'bg-green-100 text-green-700'],
]);

// People may also write "In Progress" or "High".
const lettersOf = (text) => String(text).toLowerCase().replace(/[^a-z]/g, '');
const columnWith = (status) => COLUMNS.find(({ id }) => lettersOf(id) === lettersOf(status));

/** Tasks without a known status go into the first column. */
export const columnOf = (task) => (columnWith(task.status) || COLUMNS[0]).id;
export const headingOf = (status) => (columnWith(status) || { title: formatValue(status) }).title;

function cardHtml(task) {
  const badge = PRIORITIES.get(lettersOf(task.priority)) || PRIORITIES.get('medium');
  return `
    <div draggable="true" data-task-id="${escapeHtml(task.id)}" class="cursor-pointer space-y-2 rounded-lg bg-white p-4 shadow hover:shadow-md">
      <h4 class="line-clamp-2 break-words font-medium">${escapeHtml(nameOf('<%board.name%>', task.id))}</h4>
      <div class="flex flex-wrap items-center gap-2 text-xs text-gray-500">
        ${task.priority ? `<span class="truncate rounded-full px-2 py-1 ${badge}">${escapeHtml(task.priority)}</span>` : ''}
        ${task.dueDate ? `<span class="shrink-0">📅 ${formatDate(task.dueDate)}</span>` : ''}
        <button class="ml-auto text-primary-600 hover:underline">Edit</button>
      </div>
    </div>`;
}

function columnHtml({ id, title, color }, tasks) {
  return `
    <div data-column="${id}" class="flex-1 rounded-lg bg-gray-200 p-4 ring-inset ring-blue-400" style="min-width: 13.5rem">
      <div class="mb-4 flex items-center gap-2">
        <span class="h-3 w-3 rounded-full ${color}"></span>
        <h3 class="font-semibold">${title}</h3>
        <span class="rounded-full bg-white px-2 text-sm text-gray-600">${tasks.length}</span>
      </div>
      <div class="space-y-3" style="min-height: 200px">${tasks.map(cardHtml).join('') || '<p class="py-8 text-center text-gray-500">No tasks</p>'}</div>
    </div>`;
}

export async function renderBoard() {
  setPageTitle('Board');
  const page = showPageLoading();
  await loadBoard(page);
  loadOnReturn(page, () => loadBoard(page));
}

async function loadBoard(page) {
  try {
    const [tasks] = await Promise.all([<%board.lower%>Api.getAll(), loadNames(['<%board.name%>'])]);
    renderBoardUI(page, tasks);
  } catch (error) {
    page.innerHTML = errorBox(`Error loading tasks: ${error.message}`);
  }
}

function renderBoardUI(page, tasks) {
  page.innerHTML = `
    <div class="mb-6 flex flex-wrap items-center gap-4">
      <h1 class="flex-1 whitespace-nowrap text-xl font-semibold">Task Board</h1>
      <div class="flex rounded-lg bg-gray-200 p-1 text-sm">
        <span id="view-board" class="rounded-md bg-white px-3 py-1.5 shadow">▥ Board</span>
        <a id="view-list" href="#<%board.page%>" class="rounded-md px-3 py-1.5 text-gray-600">☰ List</a>
      </div>
      <a id="add-btn" href="#<%board.page%>/new" class="rounded-lg bg-primary-600 px-4 py-2 text-white hover:bg-primary-700">+ Add Task</a>
    </div>
    <div class="flex gap-4 overflow-x-auto pb-4" style="min-height: calc(100vh - 250px)">
      ${COLUMNS.map((column) => columnHtml(column, tasks.filter((task) => columnOf(task) === column.id))).join('')}
    </div>`;

  const columns = page.querySelectorAll('[data-column]');
  for (const card of page.querySelectorAll('[data-task-id]')) {
    const path = `<%board.page%>/${card.dataset.taskId}`;
    card.addEventListener('click', (event) => router.navigate(event.target.closest('button') ? `${path}/edit` : path));
    card.addEventListener('dragstart', (event) => {
      event.dataTransfer.setData('text/plain', card.dataset.taskId);
      event.dataTransfer.effectAllowed = 'move';
      card.classList.add('opacity-50');
    });
    card.addEventListener('dragend', () => {
      card.classList.remove('opacity-50');
      for (const column of columns) column.classList.remove('ring-2');
    });
  }
  for (const column of columns) {
    column.addEventListener('dragover', (event) => {
      event.preventDefault();
      column.classList.add('ring-2');
    });
    column.addEventListener('dragleave', () => column.classList.remove('ring-2'));
    column.addEventListener('drop', async (event) => {
      event.preventDefault();
      column.classList.remove('ring-2');
      const task = tasks.find(({ id }) => String(id) === event.dataTransfer.getData('text/plain'));
      if (task && (await moveTask(task, column.dataset.column))) renderBoardUI(page, tasks);
    });
  }
}

async function moveTask(task, status) {
  if (columnOf(task) === status) return false;
  try {
    await <%board.lower%>Api.update(task.id, { status });
    task.status = status;
    showSuccess('Task moved successfully');
    return true;
  } catch (error) {
    showError(`Failed to move task: ${error.message}`);
    return false;
  }
}

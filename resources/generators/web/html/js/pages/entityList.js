import { setPageTitle, showPageLoading, leaveList, returnToList, loadOnReturn, errorBox } from '../components/layout.js';
import { renderPageLinks, renderTable } from '../components/table.js';
import { confirmModal } from '../components/modal.js';
import { escapeHtml, formatBoolean, formatDate, formatMoney, formatNumber, formatValue } from '../utils/formatters.js';
%% if entity.isOnBoard
import { headingOf } from './board.js';
%% end
%% include imports.inc
%% include columns.inc

export async function render<%entity.name%>List() {
  setPageTitle(PLURAL);
  const page = showPageLoading();
  page.innerHTML = `
    <div class="mb-6 flex flex-wrap items-center gap-4">
      <h1 class="flex-1 text-xl font-semibold">${escapeHtml(PLURAL)}</h1>
%% if entity.isOnBoard
      <div class="flex rounded-lg bg-gray-200 p-1 text-sm">
        <a id="view-board" href="#/board" class="rounded-md px-3 py-1.5 text-gray-600">▥ Board</a>
        <span id="view-list" class="rounded-md bg-white px-3 py-1.5 shadow">☰ List</span>
      </div>
%% end
      <a id="add-btn" href="#<%entity.page%>/new" class="rounded-lg bg-primary-600 px-4 py-2 text-white hover:bg-primary-700">Add <%entity.label%></a>
    </div>
    <div id="table-container"></div>`;
  page.querySelector('#add-btn').addEventListener('click', () => leaveList('<%entity.page%>'));

  const container = page.querySelector('#table-container');
  renderTable({ container, columns, data: [], loading: true });
  await loadData(container);
  if (page.isConnected) returnToList('<%entity.page%>');
  loadOnReturn(page, () => loadData(container));
}

function open(path) {
  leaveList('<%entity.page%>');
  router.navigate(path);
}

async function loadData(container) {
  try {
    const query = new URLSearchParams(window.location.hash.split('?')[1]);
    const page = await <%entity.lower%>Api.getPage(Number(query.get('page')) || 1);
    await loadNamesFor(page.records, REFERENCES, 10);
    renderTable({
      container,
      columns: columns.filter(({ isColumn }) => isColumn),
      data: page.records,
      emptyMessage: 'No <%entity.words%> found. Click "Add <%entity.label%>" to create one.',
      onView: (id) => open(`<%entity.page%>/${id}`),
      onEdit: (id) => open(`<%entity.page%>/${id}/edit`),
      onDelete: async (id) => (await handleDelete(id)) && loadData(container),
    });
    renderPageLinks({ container, page, path: '<%entity.page%>', onLeave: () => leaveList('<%entity.page%>') });
  } catch (error) {
    container.innerHTML = errorBox(`Error loading <%entity.words%>: ${error.message}`);
  }
}

%% include delete.inc

import { setPageTitle, showPageLoading, loadOnReturn, errorBox, pathToList } from '../components/layout.js';
import { confirmModal } from '../components/modal.js';
import { escapeHtml, formatBoolean, formatDate, formatMoney, formatNumber, formatValue } from '../utils/formatters.js';
%% if entity.isOnBoard
import { headingOf } from './board.js';
%% end
%% include imports.inc
%% include back.inc

%% include columns.inc

const rowsOf = (item) =>
  [['ID', item.id]].concat(columns.map(({ key, label, format }) => [label, format(item[key])]), [['Created at', formatDate(item.createdAt)]]);

const rowHtml = ([term, value]) => `
  <div class="py-3 sm:grid sm:grid-cols-3 sm:gap-4">
    <dt class="break-words text-gray-500">${escapeHtml(term)}</dt>
    <dd class="col-span-2 whitespace-pre-line break-words">${escapeHtml(value)}</dd>
  </div>`;

export async function render<%entity.name%>Detail(id) {
  setPageTitle('<%entity.label%> Details');
  const page = showPageLoading();
  let rows;
  try {
    const item = await <%entity.lower%>Api.getById(id);
    await loadNamesFor([item], REFERENCES);
    rows = rowsOf(item);
  } catch (error) {
    page.innerHTML = backLink() + errorBox(`Error loading <%entity.words%>: ${error.message}`);
    return;
  }
  loadOnReturn(page, () => render<%entity.name%>Detail(id));
  page.innerHTML = `
    <div class="max-w-2xl">
      ${backLink()}
      <div class="rounded-lg bg-white shadow">
        <div class="flex flex-wrap items-center gap-2 border-b px-6 py-4">
          <h1 class="flex-1 text-xl font-semibold"><%entity.label%> Details</h1>
          <button id="edit-btn" class="rounded-lg bg-primary-600 px-4 py-2 text-white hover:bg-primary-700">Edit</button>
          <button id="delete-btn" class="rounded-lg bg-red-600 px-4 py-2 text-white hover:bg-red-700">Delete</button>
        </div>
        <dl class="divide-y divide-gray-100 px-6 py-2">${rows.map(rowHtml).join('')}</dl>
      </div>
    </div>`;
  page.querySelector('#edit-btn').addEventListener('click', () => router.navigate(`<%entity.page%>/${id}/edit`));
  page.querySelector('#delete-btn').addEventListener('click', async () => (await handleDelete(id)) && router.navigate(pathToList('<%entity.page%>')));
}

%% include delete.inc

import { setPageTitle, showPageLoading, loadOnReturn } from '../components/layout.js';
import { showError } from '../components/toast.js';
import { escapeHtml } from '../utils/formatters.js';
%% for entity in entities
import { <%entity.lower%>Api } from '../api/<%entity.lower%>Api.js';
%% end

const metrics = [
%% for entity in entities
  { id: 'count-<%entity.lower%>', name: '<%entity.lower%>', label: '<%entity.plural|js%>', api: <%entity.lower%>Api },
%% end
];

const GRIDS = ['', 'lg:grid-cols-1', 'lg:grid-cols-2', 'lg:grid-cols-3', 'lg:grid-cols-4'];
const TILES = ['bg-blue-500', 'bg-green-500', 'bg-purple-500', 'bg-orange-500', 'bg-pink-500'];
const BARS = ['rgba(59, 130, 246, 0.8)', 'rgba(16, 185, 129, 0.8)', 'rgba(139, 92, 246, 0.8)', 'rgba(249, 115, 22, 0.8)', 'rgba(236, 72, 153, 0.8)'];

let chartInstance = null;

const cardHtml = ({ id, label }, index) => `
  <div class="flex items-center justify-between gap-4 rounded-lg bg-white p-6 shadow">
    <div class="min-w-0">
      <p class="break-words text-sm text-gray-500">Total ${escapeHtml(label)}</p>
      <p id="${id}" class="text-3xl font-bold">-</p>
    </div>
    <div class="rounded-full p-3 text-white ${TILES[index % TILES.length]}">
      <svg width="24" height="24" fill="none" stroke="currentColor" stroke-width="2" viewBox="0 0 24 24"><path d="M4 11h16v9H4zM6 11V7h12v4M8 7V4h8v3" /></svg>
    </div>
  </div>`;

export function renderDashboard() {
  setPageTitle('Dashboard');
  const page = showPageLoading();
  page.innerHTML = `
    <div class="mb-6 grid grid-cols-1 gap-6 md:grid-cols-2 ${GRIDS[Math.min(metrics.length, 4)]}">${metrics.map(cardHtml).join('')}</div>
    <div class="rounded-lg bg-white p-6 shadow">
      <h2 class="mb-4 text-lg font-semibold">Overview</h2>
      <div class="relative" style="height: 300px"><canvas id="dashboard-chart"></canvas></div>
    </div>`;

  const load = () =>
    metrics.forEach(async ({ id, name, api }, index) => {
      try {
        const { total } = await api.getPage(1, 1);
        page.querySelector(`#${id}`).textContent = total;
        if (page.isConnected) updateChart(index, total);
      } catch (error) {
        showError(`Error loading ${name}: ${error.message}`);
      }
    });
  load();
  initChart(page.querySelector('canvas'));
  loadOnReturn(page, load);
}

function initChart(canvas) {
  if (!window.Chart) return; // Chart.js couldn't be downloaded
  if (chartInstance) chartInstance.destroy();
  chartInstance = new Chart(canvas, {
    type: 'bar',
    data: {
      labels: metrics.map((metric) => metric.label),
      datasets: [{ label: 'Count', data: metrics.map(() => 0), backgroundColor: BARS, borderWidth: 0, borderRadius: 4 }],
    },
    options: {
      %% include shared/charts/options.inc
      plugins: { legend: { display: false } },
      scales: { y: { beginAtZero: true, ticks: { precision: 0 } } },
    },
  });
}

function updateChart(index, count) {
  if (!chartInstance) return;
  chartInstance.data.datasets[0].data[index] = count;
  chartInstance.update();
}

// components.py runs this in an empty page. The import map provides 'chart.js' as a module, with the classic script's objects.
const done = arguments[0];
const add = (tag, properties) => document.head.appendChild(Object.assign(document.createElement(tag), properties));
const load = (name) => import(`/js/components/${name}.js`);

function expect(actual, expected) {
  if (JSON.stringify(actual) !== JSON.stringify(expected)) throw new Error(`${JSON.stringify(actual)} is not ${JSON.stringify(expected)}`);
}

async function controls() {
  let calls = [];
  const { Button } = await load('button');
  for (const loading of [false, true]) Button.create({ text: '<b>', loading, onClick: () => calls.push(loading) }).click();
  expect(calls, [false]);

  const card = (await load('card')).Card.create({ title: '<i>', content: '<b>body</b>', footer: Button.create({ text: 'OK' }) });
  expect(['h3', '[data-card-body] b', '[data-card-footer] button'].map((part) => card.querySelector(part).textContent), ['<i>', 'body', 'OK']);

  const { Input } = await load('input');
  const wrapper = Input.create({ value: '"', error: 'Wrong', hint: 'Hint', onChange: (value) => (calls = [value]) });
  wrapper.querySelector('input').dispatchEvent(new Event('input'));
  expect([calls, wrapper.textContent], [['"'], 'Wrong']);
  Input.setError(wrapper, '');
  expect(wrapper.innerHTML.includes('red'), false);

  const { LoadingSpinner } = await load('spinner');
  const overlay = LoadingSpinner.showOverlay();
  expect(overlay.innerText, 'Loading...');
  LoadingSpinner.hideOverlay(overlay);
  expect(overlay.isConnected, false);
}

async function layout() {
  const navItems = ['/j', '/js'].map((href) => ({ href, label: href }));
  const sidebar = (await load('sidebar')).createSidebar({ title: 'Shop', navItems, onToggle: () => sidebar.setCollapsed(true) });
  expect(sidebar.element.querySelector('.bg-blue-600').textContent, '/js');
  sidebar.element.querySelector('#sidebar-toggle').click();
  expect(sidebar.element.textContent, 'S»');

  const header = (await load('header')).createHeader({ title: 'Orders', showBackButton: true, onBack: () => (header.textContent = 'left') });
  header.querySelector('#header-back').click();
  expect(header.textContent, 'left');
  expect((await load('page-layout')).createPageLayout({ maxWidth: 'sm' }).classList.contains('max-w-screen-sm'), true);
}

async function charts() {
  for (const [file, name] of [['barChart', 'createBarChart'], ['line-chart', 'createLineChart'], ['pieChart', 'createPieChart']]) {
    const handle = (await load(file))[name](document.body, { labels: ['a', 'b'], datasets: [{ data: [1, 2] }], data: [1, 2] });
    handle.update({ datasets: [{ data: [3, 4] }], data: [3, 4] });
    expect([handle.chart.data.labels, handle.chart.data.datasets[0].data], [['a', 'b'], [3, 4]]);
    handle.destroy();
  }
}

async function tableAndQuestion() {
  document.body.innerHTML = '<main></main><div id="modal-container"></div>';
  const [container, deleted] = [document.querySelector('main'), []];
  const { renderTable } = await load('table');
  for (const id of [1, 2]) renderTable({ container, columns: [], data: [{ id }], onDelete: (id) => deleted.push(id) });
  container.querySelector('button').click();
  expect(deleted, ['2']);

  const answer = (await load('modal')).confirmModal('<img src=x>');
  expect(document.images.length, 0);
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect(await answer, false);
}

/** Each record has to be on exactly one page, with the newest first. Older servers send all records, without a total. */
async function pages() {
  const { readPage } = await import('/js/api/pages.js');
  for (const total of [0, 1, 50, 51, 99, 149, 1234]) {
    const all = Array.from({ length: total }, (_, index) => total - index);
    const readPart = async (query) => {
      const [limit, page] = query.match(/\d+/g).map(Number);
      return { data: all.slice((page - 1) * limit, page * limit), total };
    };
    for (const read of [readPart, async () => ({ data: [...all].reverse() })]) {
      const found = [];
      for (let page = { number: 0, count: 1 }; page.number < page.count; found.push(...page.records)) page = await readPage(read, page.number + 1);
      expect(found, all);
      expect((await readPage(read, 99)).records, all.slice(-(total % 50 || 50))); // the page is gone
    }
  }
}

const shim = 'data:text/javascript,export const Chart = window.Chart, registerables = [];';
add('script', { type: 'importmap', textContent: JSON.stringify({ imports: { 'chart.js': shim } }) });
add('script', {
  src: '/chart.umd.js',
  onload: () => controls().then(layout).then(charts).then(tableAndQuestion).then(pages).then(() => done('passed'), (error) => done(error.stack)),
});

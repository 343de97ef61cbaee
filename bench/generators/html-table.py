"""html-table.py: times the list of a plain HTML frontend, served on port 5173, against the same table as one finished text."""
from selenium import webdriver
from selenium.webdriver.chrome.service import Service

ROUNDS = """
const done = arguments[0];
Promise.all([import('/js/components/table.js'), import('/js/config/api.js')]).then(([{ renderTable }, { fromApiObject }]) => {
  const record = (id) => ({ id, title: `Book <${id}>`, author: id % 7, price: id / 4, published: '2024-12-12T00:00:00', isRead: id % 2 === 0 });
  const answer = JSON.stringify(Array.from({ length: 5000 }, (_, id) => record(id)));
  const columns = Object.keys(record(0)).map((key) => ({ key, label: key }));
  const container = document.body;
  const timed = (draw) => {
    container.textContent = '';
    container.offsetHeight;
    const start = performance.now();
    draw();
    container.offsetHeight; // lays the rows out
    return performance.now() - start;
  };
  const drawList = () => renderTable({ container, columns, data: fromApiObject(JSON.parse(answer)), onView: done, onEdit: done, onDelete: done });
  drawList();
  const text = container.innerHTML;
  const drawText = () => (container.innerHTML = text);
  // The two take turns at going first, since each pays for the garbage of the one before.
  done(Array.from({ length: 12 }, (_, round) => (round % 2 ? [drawText, drawList].map(timed).reverse() : [drawList, drawText].map(timed))));
});
"""

options = webdriver.ChromeOptions()
for argument in "--headless=new", "--no-sandbox", "--no-proxy-server":
    options.add_argument(argument)
with webdriver.Chrome(service=Service("/usr/bin/chromedriver"), options=options) as browser:
    browser.set_script_timeout(300)
    browser.get("http://localhost:5173/js/")
    page, text = map(min, zip(*browser.execute_async_script(ROUNDS)))
print(f"list {page:.0f} ms, finished text {text:.0f} ms, ratio {page / text:.2f}")

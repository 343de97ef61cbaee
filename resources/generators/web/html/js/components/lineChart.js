%% include chart.inc

function draw(canvas, { labels = [], datasets = [], title = '' }) {
  let chart;
  %% include shared/charts/line.inc
  return chart;
}

export const createLineChart = mount;
export default { createLineChart };

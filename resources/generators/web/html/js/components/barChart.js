%% include chart.inc

function draw(canvas, { labels = [], datasets = [], title = '', horizontal = false, stacked = false }) {
  let chart;
  %% include shared/charts/bar.inc
  return chart;
}

export const createBarChart = mount;
export default { createBarChart };

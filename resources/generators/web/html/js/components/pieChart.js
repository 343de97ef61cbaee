%% include chart.inc

function draw(canvas, { labels = [], data = [], title = '', doughnut = false, colors = null }) {
  let chart;
  %% include shared/charts/pie.inc
  return chart;
}

export const createPieChart = mount;
export default { createPieChart };

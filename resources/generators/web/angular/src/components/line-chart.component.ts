%% include chart-head.inc
export class LineChartComponent implements OnInit, OnChanges, OnDestroy {
  @Input() datasets: ChartDataset[] = [];
  %% include chart-members.inc
    const { labels, datasets, title } = this;
    %% include shared/charts/line.inc
    return chart;
  }
}

%% include shared/charts/lineDataset.inc

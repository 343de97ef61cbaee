%% include chart-head.inc
export class BarChartComponent implements OnInit, OnChanges, OnDestroy {
  @Input() datasets: ChartDataset[] = [];
  @Input() horizontal = false;
  @Input() stacked = false;
  %% include chart-members.inc
    const { labels, datasets, title, horizontal, stacked } = this;
    %% include shared/charts/bar.inc
    return chart;
  }
}

%% include shared/charts/barDataset.inc

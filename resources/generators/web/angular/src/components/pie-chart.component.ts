%% include chart-head.inc
export class PieChartComponent implements OnInit, OnChanges, OnDestroy {
  @Input() data: number[] = [];
  @Input() doughnut = false;
  @Input() colors?: string[];
  %% include chart-members.inc
    const { labels, data, title, doughnut, colors } = this;
    %% include shared/charts/pie.inc
    return chart;
  }
}

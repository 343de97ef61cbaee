%% include imports.inc

const COLORS = [
  %% include shared/charts/colors.inc
];

export interface ChartDataset {
  label: string;
  data: number[];
  backgroundColor?: string | string[];
  borderColor?: string | string[];
  borderWidth?: number;
}

interface Props {
  labels: string[];
  datasets: ChartDataset[];
  title?: string;
  horizontal?: boolean;
  stacked?: boolean;
  height?: string;
}

export function BarChart({ labels, datasets, title, horizontal = false, stacked = false, height = '300px' }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null);

  useEffect(() => {
    const colored = datasets.map((set, i) => ({ backgroundColor: COLORS[i % 5], borderColor: COLORS[i % 5], borderWidth: 1, ...set }));
    const chart = new Chart(canvas.current!, {
      type: 'bar',
      data: { labels, datasets: colored },
      options: {
        %% include shared/charts/options.inc
        indexAxis: horizontal ? 'y' : 'x',
        plugins: { legend: { position: 'top' }, title: { display: !!title, text: title } },
        scales: { x: { stacked, beginAtZero: true }, y: { stacked, beginAtZero: true } },
      },
    });
    return () => chart.destroy();
  }, [labels, datasets, title, horizontal, stacked]);

  return <div style={{ height }}><canvas ref={canvas} /></div>;
}

export default BarChart;

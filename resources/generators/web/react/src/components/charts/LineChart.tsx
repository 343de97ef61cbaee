%% include imports.inc

const COLORS = ['59, 130, 246', '16, 185, 129', '245, 158, 11', '239, 68, 68', '139, 92, 246'];

export interface ChartDataset {
  label: string;
  data: number[];
  borderColor?: string;
  backgroundColor?: string;
  fill?: boolean;
  tension?: number;
}

interface Props {
  labels: string[];
  datasets: ChartDataset[];
  title?: string;
  height?: string;
}

export function LineChart({ labels, datasets, title, height = '300px' }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null);

  useEffect(() => {
    const colored = datasets.map((set, i) => ({
      borderColor: `rgb(${COLORS[i % 5]})`, backgroundColor: `rgba(${COLORS[i % 5]}, 0.2)`, fill: false, tension: 0.4, ...set,
    }));
    const chart = new Chart(canvas.current!, {
      type: 'line',
      data: { labels, datasets: colored },
      options: {
        %% include shared/charts/options.inc
        plugins: { legend: { position: 'top' }, title: { display: !!title, text: title } },
        scales: { y: { beginAtZero: true } },
      },
    });
    return () => chart.destroy();
  }, [labels, datasets, title]);

  return <div style={{ height }}><canvas ref={canvas} /></div>;
}

export default LineChart;

%% include imports.inc

const COLORS = [
  %% include shared/charts/colors.inc
  'rgba(236, 72, 153, 0.8)', 'rgba(20, 184, 166, 0.8)', 'rgba(249, 115, 22, 0.8)',
];

interface Props {
  labels: string[];
  data: number[];
  title?: string;
  doughnut?: boolean;
  height?: string;
  colors?: string[];
}

export function PieChart({ labels, data, title, doughnut = false, height = '300px', colors }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null);

  useEffect(() => {
    const backgroundColor = colors ?? COLORS.slice(0, data.length);
    const borderColor = backgroundColor.map((color) => color.replace('0.8', '1'));
    const chart = new Chart(canvas.current!, {
      type: doughnut ? 'doughnut' : 'pie',
      data: { labels, datasets: [{ data, backgroundColor, borderColor, borderWidth: 1 }] },
      options: {
        %% include shared/charts/options.inc
        plugins: { legend: { position: 'right' }, title: { display: !!title, text: title } },
      },
    });
    return () => chart.destroy();
  }, [labels, data, title, doughnut, colors]);

  return <div style={{ height }}><canvas ref={canvas} /></div>;
}

export default PieChart;

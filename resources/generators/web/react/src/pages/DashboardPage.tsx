import PageLayout from '@/components/PageLayout';
%% for entity in entities
%% if entity.isCharted
import { use<%entity.many%>, use<%entity.many%>Page } from '@/hooks/use<%entity.name%>';
%% else
import { use<%entity.many%>Page } from '@/hooks/use<%entity.name%>';
%% end
%% end
%% for entity in recent
%% if entity.references
import { failureOf, nameOf } from '@/api/names';
%% else
import { failureOf } from '@/api/names';
%% end
%% end
%% if dashboard.hasCharts
import {
%% if dashboard.hasBars
  BarChart, Bar,
%% end
%% if dashboard.hasLines
  LineChart, Line,
%% end
%% if dashboard.pies
  PieChart, Pie, Cell,
%% end
%% if dashboard.hasLegend
  Tooltip, Legend, ResponsiveContainer,
%% else
  Tooltip, ResponsiveContainer,
%% end
%% if dashboard.hasAxes
  XAxis, YAxis, CartesianGrid,
%% end
} from 'recharts';
%% end
%% if dashboard.valueCharts

// Charts show only the latest records, because browsers would need minutes to draw all of them.
const CHARTED = 100;
const chartedPart = (records: object[] = []) => (records.length > CHARTED ? ` (latest ${CHARTED})` : '');

const compact = new Intl.NumberFormat(undefined, { notation: 'compact' }).format;
%% end
%% if dashboard.hasBars

const short = (name: unknown) => String(name ?? '').replace(/^(.{15}).{2,}$/su, '$1…');
%% end
%% if dashboard.pies

const BOOLEAN_COLORS = ['#10B981', '#EF4444'];

function yesAndNo(values: unknown[] | undefined) {
  if (!values) return [];
  const yes = values.filter(Boolean).length;
  return [{ name: 'Yes', value: yes }, { name: 'No', value: values.length - yes }];
}
%% end
%% if dashboard.distributions

%% include shared/charts/counts-by-value.inc
%% end
%% if dashboard.hasLines

/** Sorts records by date, and truncates timestamps to the day. */
function byDay(records: object[] | undefined, field: string) {
  const time = (record: object) => String(Reflect.get(record, field) ?? '');
  return [...(records ?? [])]
    .sort((a, b) => time(a).localeCompare(time(b)))
    .slice(-CHARTED)
    .map((record) => ({ ...record, [field]: time(record) && new Date(time(record)).toLocaleDateString() }));
}
%% end
%% if entities

function MetricCard({ title, value }: { title: string; value: number | string }) {
  return (
    <div className="rounded-lg bg-white p-6 shadow">
      <p className="break-words text-sm text-gray-500">{title}</p>
      <p className="text-3xl font-bold">{value}</p>
    </div>
  );
}
%% end

export default function DashboardPage() {
%% for entity in entities
  const { data: <%entity.lower%>Page, isLoading: <%entity.lower%>Loading, error: <%entity.lower%>Error } = use<%entity.many%>Page(1, 5);
%% if entity.isCharted
  const { data: <%entity.lower%>List, error: <%entity.lower%>ListError } = use<%entity.many%>();
%% end
%% end
%% for entity in recent
%% if entity.references
  const names = <%entity.lower%>Page?.names;
%% end
%% end
%% for chart in dashboard.pies
  const <%chart.variable%>Data = yesAndNo(<%chart.entity.lower%>List?.map((item) => item.<%chart.field%>));
%% end
%% for chart in dashboard.distributions
  const <%chart.variable%>Data = countsOf(<%chart.entity.lower%>List?.map((item) => item.<%chart.field%>)).map(([name, value]) => ({ name, value }));
%% end
%% if entities

  const isLoading =
%% for entity in entities join " ||"
    <%entity.lower%>Loading
%% end
  const error =
%% for entity in entities join " ??"
%% if entity.isCharted
    <%entity.lower%>Error ?? <%entity.lower%>ListError
%% else
    <%entity.lower%>Error
%% end
%% end
  const isError = Boolean(error);
  %% include guards.inc

%% end
  return (
    <PageLayout title="Dashboard">
      <div className="grid grid-cols-1 gap-6 md:grid-cols-3">
%% for entity in entities
        <MetricCard title="Total <%entity.plural|jsx%>" value={<%entity.lower%>Page?.total ?? 0} />
%% end
      </div>
%% if dashboard.hasCharts
      <div className="grid grid-cols-1 gap-6 md:grid-cols-2 lg:grid-cols-3">
%% for chart in dashboard.pies
        <div className="rounded-lg bg-white p-6 shadow">
          <h3 className="mb-4 font-semibold"><%chart.label%></h3>
          <ResponsiveContainer className="text-xs" width="100%" height={200}>
            <PieChart>
              <Pie data={<%chart.variable%>Data} nameKey="name" dataKey="value" cx="50%" cy="50%" innerRadius={30} outerRadius={50} label>
                {<%chart.variable%>Data.map((slice, i) => <Cell key={slice.name} fill={BOOLEAN_COLORS[i % 2]} />)}
              </Pie>
              <Tooltip />
              <Legend />
            </PieChart>
          </ResponsiveContainer>
        </div>
%% end
%% for chart in dashboard.distributions
        <div className="rounded-lg bg-white p-6 shadow">
          <h3 className="mb-4 font-semibold"><%chart.label%> Distribution</h3>
          <ResponsiveContainer className="text-xs" width="100%" height={200}>
            <BarChart layout="vertical" data={<%chart.variable%>Data}>
              <CartesianGrid strokeDasharray="3 3" />
              <XAxis type="number" allowDecimals={false} />
              <YAxis type="category" dataKey="name" width={110} tickFormatter={short} interval={0} />
              <Tooltip />
              <Bar dataKey="value" fill="#3b82f6" />
            </BarChart>
          </ResponsiveContainer>
        </div>
%% end
%% for chart in dashboard.valueCharts
        <div className="rounded-lg bg-white p-6 shadow">
          <h2 className="mb-4 break-words font-semibold"><%chart.entity.plural|jsx%> - <%chart.label%>{chartedPart(<%chart.entity.lower%>List)}</h2>
          <ResponsiveContainer className="text-xs" width="100%" height={300}>
%% if chart.isLine
            <LineChart data={byDay(<%chart.entity.lower%>List, '<%chart.labelField%>')}>
              <CartesianGrid strokeDasharray="3 3" />
              <XAxis dataKey="<%chart.labelField%>" />
              <YAxis tickFormatter={compact} />
              <Tooltip formatter={(value) => value.toLocaleString()} />
              <Legend />
              <Line type="monotone" dataKey="<%chart.field%>" name="<%chart.label%>" stroke="#3b82f6" strokeWidth={2} />
            </LineChart>
%% else
            <BarChart layout="vertical" data={<%chart.entity.lower%>List?.slice(-CHARTED)}>
              <CartesianGrid strokeDasharray="3 3" />
              <XAxis type="number" tickFormatter={compact} />
              <YAxis type="category" dataKey="<%chart.labelField%>" width={110} tickFormatter={short} />
              <Tooltip formatter={(value) => value.toLocaleString()} />
              <Legend />
              <Bar dataKey="<%chart.field%>" name="<%chart.label%>" fill="#3b82f6" />
            </BarChart>
%% end
          </ResponsiveContainer>
        </div>
%% end
      </div>
%% end
      <div className="overflow-x-auto rounded-lg bg-white p-6 shadow">
%% if entities
        <h2 className="mb-4 font-semibold">Recent <%firstEntity.plural|jsx%></h2>
        <table className="records">
          %% include shared/ui/recentHead.inc
          <tbody>
            {<%firstEntity.lower%>Page?.records.map((item) => (
              <tr key={item.id}>
%% for field in firstEntity.firstFields
                <td data-label="<%field.label%>"><div>{<%field.cell%>}</div></td>
%% end
              </tr>
            ))}
          </tbody>
        </table>
%% else
        <h2 className="mb-4 font-semibold">Recent Items</h2>
        <table className="w-full" />
%% end
      </div>
    </PageLayout>
  );
}

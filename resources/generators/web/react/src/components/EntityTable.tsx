import { use<%entity.many%> } from '@/hooks/use<%entity.name%>';

interface Props {
  onView?: (id: number) => void;
  onEdit?: (id: number) => void;
  onDelete?: (id: number) => void;
}

export default function <%entity.name%>Table({ onView, onEdit, onDelete }: Props) {
  const { data, isLoading, isError } = use<%entity.many%>();

  %% include guards.inc
  if (!data?.length) return <div className="p-8 text-center text-gray-500">No <%entity.pluralLower|jsx%> found</div>;

  return (
    <div className="overflow-x-auto rounded-lg bg-white shadow">
      <table className="min-w-full text-left text-sm">
        <thead className="bg-gray-50 text-gray-600">
          <tr>
%% for field in entity.fields
            <th className="px-4 py-3 font-semibold"><%field.label%></th>
%% end
            <th className="px-4 py-3 font-semibold">Actions</th>
          </tr>
        </thead>
        <tbody>
          {data.map((item) => (
            <tr key={item.id} className="border-t hover:bg-gray-50">
%% for field in entity.fields
              <td className="max-w-xs break-words px-4 py-3">{<%field.cell%>}</td>
%% end
              <td className="space-x-3 whitespace-nowrap px-4 py-3">
                {onView && !!item.id && <button onClick={() => onView(item.id!)} className="text-blue-600 hover:underline">View</button>}
                {onEdit && !!item.id && <button onClick={() => onEdit(item.id!)} className="text-green-600 hover:underline">Edit</button>}
                {onDelete && !!item.id && <button onClick={() => onDelete(item.id!)} className="text-red-600 hover:underline">Delete</button>}
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

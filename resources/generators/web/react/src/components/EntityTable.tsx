import { use<%entity.many%> } from '@/hooks/use<%entity.name%>';
%% if entity.references
import { failureOf, nameOf } from '@/api/names';
%% include nameHooks.inc
%% else
import { failureOf } from '@/api/names';
%% end

interface Props {
  onView?: (id: number) => void;
  onEdit?: (id: number) => void;
  onDelete?: (id: number) => void;
}

export default function <%entity.name%>Table({ onView, onEdit, onDelete }: Props) {
  const { data, isLoading, isError, error } = use<%entity.many%>();
  %% include shared/api/namesInUse.inc

  %% include guards.inc
  if (!data?.length) return <div className="p-8 text-center text-gray-500">No <%entity.pluralLower|jsx%> found</div>;

  return (
    <div className="overflow-x-auto rounded-lg bg-white shadow">
      <table className="records with-buttons">
        %% include shared/ui/tableHead.inc
        <tbody>
          {/* Newest first */}
          {[...data].reverse().map((item) => (
            <tr key={item.id}>
%% for field in entity.fields
%% if field.isColumn
              <td data-label="<%field.label%>"><div>{<%field.cell%>}</div></td>
%% end
%% end
              <td>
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

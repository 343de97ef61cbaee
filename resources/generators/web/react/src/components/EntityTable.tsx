import { useLayoutEffect } from 'react';
import { Link, useSearchParams } from 'react-router-dom';
import { leaveList, returnToList } from '@/components/lists';
import { use<%entity.many%>Page } from '@/hooks/use<%entity.name%>';
%% if entity.references
import { failureOf, nameOf } from '@/api/names';
%% else
import { failureOf } from '@/api/names';
%% end

interface Props {
  onView?: (id: number) => void;
  onEdit?: (id: number) => void;
  onDelete?: (id: number) => void;
}

export default function <%entity.name%>Table({ onView, onEdit, onDelete }: Props) {
  const [query] = useSearchParams();
  const { data, isLoading, isError, error } = use<%entity.many%>Page(Number(query.get('page')) || 1);

  const shown = data?.number;
  useLayoutEffect(() => {
    if (shown) returnToList('<%entity.page%>');
  }, [shown]);

  %% include guards.inc
  if (!data?.total) return <div className="p-8 text-center text-gray-500">No <%entity.pluralLower|jsx%> found</div>;

%% if entity.references
  const { records, number, count, range, names } = data;
%% else
  const { records, number, count, range } = data;
%% end
  const leave = () => leaveList('<%entity.page%>');
  return (
    <>
      <div className="overflow-x-auto rounded-lg bg-white shadow">
        <table className="records with-buttons">
          %% include shared/ui/tableHead.inc
          <tbody>
            {records.map((item) => (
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
      {count > 1 && (
        <nav className="pages">
          {number > 1 && <Link to={`?page=${number - 1}`} rel="prev" onClick={leave}>Previous</Link>}
          <span>{range}</span>
          {number < count && <Link to={`?page=${number + 1}`} rel="next" onClick={leave}>Next</Link>}
        </nav>
      )}
    </>
  );
}

import { useParams, useNavigate } from 'react-router-dom';
import { toast } from 'react-toastify';
import { use<%entity.name%>Details, useDelete<%entity.name%> } from '@/hooks/use<%entity.name%>';
import PageLayout from '@/components/PageLayout';
import { pathToList } from '@/components/lists';
%% if entity.references
import { explain, failureOf, nameOf } from '@/api/names';
%% else
import { explain, failureOf } from '@/api/names';
%% end

export default function <%entity.name%>DetailPage() {
  const { id } = useParams();
  const navigate = useNavigate();
  const recordId = id ? parseInt(id, 10) : 0;
  const { data, isLoading, isError, error } = use<%entity.name%>Details(recordId);
  const deletion = useDelete<%entity.name%>();

  const handleDelete = async () => {
    if (!window.confirm('Are you sure you want to delete this <%entity.words%>?')) return;
    try {
      await deletion.mutateAsync(recordId);
      toast.success('<%entity.label%> deleted successfully');
      navigate(pathToList('<%entity.page%>'));
    } catch (error) {
      toast.error(await explain('Failed to delete <%entity.words%>', error));
    }
  };

  %% include guards.inc
  if (!data) return <div className="p-8 text-center text-gray-500">Not found</div>;

%% if entity.references
  const { item, names } = data;
%% elif entity.fields
  const { item } = data;
%% end
  return (
    <PageLayout
      title="<%entity.label%> Details"
      actions={
        <>
          <button onClick={() => navigate(pathToList('<%entity.page%>'))} className="rounded-lg bg-gray-200 px-4 py-2 hover:bg-gray-300">Back</button>
          <button onClick={() => navigate(`<%entity.page%>/${id}/edit`)} className="rounded-lg bg-blue-600 px-4 py-2 text-white hover:bg-blue-700">Edit</button>
          <button onClick={handleDelete} className="rounded-lg bg-red-600 px-4 py-2 text-white hover:bg-red-700">Delete</button>
        </>
      }
    >
      <dl className="rounded-lg bg-white px-6 py-3 shadow">
%% for field in entity.fields
        <div className="border-b py-3 last:border-0 sm:flex sm:gap-4">
          <dt className="shrink-0 basis-1/3 font-semibold text-gray-600"><%field.label%>:</dt>
          <dd className="min-w-0 whitespace-pre-line break-words">{<%field.detail%>}</dd>
        </div>
%% end
      </dl>
    </PageLayout>
  );
}

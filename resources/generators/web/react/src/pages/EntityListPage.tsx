import { useNavigate } from 'react-router-dom';
import { toast } from 'react-toastify';
import { useDelete<%entity.name%> } from '@/hooks/use<%entity.name%>';
import <%entity.name%>Table from '@/components/<%entity.name%>Table';
import PageLayout from '@/components/PageLayout';
import { leaveList } from '@/components/lists';
import { explain } from '@/api/names';

export default function <%entity.name%>ListPage() {
  const navigate = useNavigate();
  const deletion = useDelete<%entity.name%>();

  const open = (path: string) => {
    leaveList('<%entity.page%>');
    navigate(path);
  };

  const handleDelete = (id: number) => {
    if (!window.confirm('Are you sure you want to delete this <%entity.words%>?')) return;
    deletion.mutateAsync(id).then(
      () => toast.success('<%entity.label%> deleted successfully'),
      async (error) => toast.error(await explain('Failed to delete <%entity.words%>', error)),
    );
  };

  return (
    <PageLayout
      title="<%entity.plural|jsx%>"
      actions={<button onClick={() => open('<%entity.page%>/new')} className="rounded-lg bg-blue-600 px-4 py-2 text-white hover:bg-blue-700">Add New</button>}
    >
      <<%entity.name%>Table
        onView={(id) => open(`<%entity.page%>/${id}`)}
        onEdit={(id) => open(`<%entity.page%>/${id}/edit`)}
        onDelete={handleDelete}
      />
    </PageLayout>
  );
}

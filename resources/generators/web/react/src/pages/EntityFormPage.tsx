import { useEffect, useState } from 'react';
import { useParams, useNavigate } from 'react-router-dom';
%% if entity.references
import { Controller, useForm } from 'react-hook-form';
%% else
import { useForm } from 'react-hook-form';
%% end
import { zodResolver } from '@hookform/resolvers/zod';
import * as z from 'zod';
import { toast } from 'react-toastify';
import { use<%entity.one%>, useCreate<%entity.name%>, useUpdate<%entity.name%> } from '@/hooks/use<%entity.name%>';
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';
%% if entity.formFunctions
import { <%entity.formFunctions%> } from '@/config/api';
%% end
import PageLayout from '@/components/PageLayout';
import { pathToList, showFirstMessage } from '@/components/lists';
import { forgetForm, restoreForm } from '@/components/unsavedForm';
%% if entity.references
import ReferenceInput from '@/components/ui/ReferenceInput';
import { explain, failureOf, idsInAddress, idsOf } from '@/api/names';
%% include nameHooks.inc
%% else
import { explain, failureOf } from '@/api/names';
%% end

// Converts the inputs to the values that are sent: an empty field becomes null, and a reference becomes an id.
const schema = z.object({
%% for field in entity.fields
  <%field.inputName%>: <%field.rule%>,
%% end
});

type FormTexts = z.input<typeof schema>;

export default function <%entity.name%>FormPage() {
  const { id } = useParams();
  const navigate = useNavigate();
  const isEdit = id !== undefined;
  const recordId = id ? parseInt(id, 10) : 0;
  const { data: item, isFetching, error } = use<%entity.one%>(recordId);
  const creation = useCreate<%entity.name%>();
  const update = useUpdate<%entity.name%>();
  %% include shared/api/namesInUse.inc
  const [original, setOriginal] = useState<Item>();
  const isFilled = original?.id === recordId;

  const form = useForm<FormTexts>({ resolver: zodResolver(schema), shouldFocusError: false });
  const { reset } = form;
  const { dirtyFields, isSubmitting, submitCount } = form.formState;

  useEffect(showFirstMessage, [submitCount]);

  // Fill in the form only once, so that later responses don't overwrite what has been typed.
  useEffect(() => {
    if (!item || isFetching || isFilled) return;
    reset({
%% for field in entity.fields
      <%field.inputName%>: <%field.filled%>,
%% end
    });
    setOriginal(item);
  }, [item, isFetching, isFilled, reset]);

  // If the page reloaded or the session ended while this form was open, restore what was typed.
  useEffect(() => {
    if (isEdit && !isFilled) return;
    for (const [name, value] of Object.entries(restoreForm(() => ({ ...form.getValues()<%entity.blankPasswords%> })))) {
      form.setValue(name as keyof FormTexts, value as never, { shouldDirty: true });
    }
  }, [form, isEdit, isFilled]);

  const leave = (path: string) => {
    forgetForm();
    navigate(path);
  };

  const onSubmit = async (formData: object) => {
    // Send only changed fields, because someone else may have changed the others.
    const inputs = Object.entries(formData).filter(([name]) => !isEdit || Reflect.get(dirtyFields, name));
%% for field in entity.fields
%% if field.isMethod
    for (const input of inputs) if (input[0] === '<%field.inputName%>') input[0] = '<%field.name%>';
%% end
%% end
    const data = Object.fromEntries(inputs) as unknown as Item;
    try {
      if (original?.id) await update.mutateAsync({ id: original.id, data, shown: original });
      else await creation.mutateAsync(data);
      toast.success(isEdit ? '<%entity.label%> updated successfully' : '<%entity.label%> created successfully');
      leave(isEdit ? pathToList('<%entity.page%>') : '<%entity.page%>'); // a new record is on the first page
    } catch (error) {
      toast.error(await explain(isEdit ? 'Failed to update <%entity.words%>' : 'Failed to create <%entity.words%>', error));
    }
  };

  const isLoading = isEdit && !isFilled && (isFetching || item !== undefined);
  const isError = isEdit && !isFilled;
  %% include guards.inc

  return (
    <PageLayout title={isEdit ? 'Edit <%entity.label%>' : 'Create <%entity.label%>'}>
      <form onSubmit={form.handleSubmit(onSubmit)} className="max-w-2xl space-y-4 rounded-lg bg-white p-6 shadow">
%% for field in entity.fields
%% if field.isFormer
        <div hidden={!isAnyFilled(original?.<%field.name%>, form.watch('<%field.inputName%>'))}>
%% else
        <div>
%% end
%% if field.isBoolean
          <label className="flex items-center gap-2 text-sm font-medium text-gray-700">
            <input
              %% include input.inc
              {...form.register('<%field.inputName%>')}
            />
            <%field.label%>
          </label>
%% else
          %% include label.inc
%% if field.target
          <Controller
            name="<%field.inputName%>"
            control={form.control}
            defaultValue={idsInAddress('<%field.name%>')}
            render={({ field: { value, onChange } }) => (
%% if field.isReadOnly
              <ReferenceInput id="field-<%field.name%>" isList isReadOnly names={namesOf<%field.target%>} page="<%field.targetPage%>" owner={isEdit ? `<%field.ownerField%>=${recordId}` : ''} value={item ? idsOf(item.<%field.name%>) : value} onChange={onChange} />
%% else
              <ReferenceInput id="field-<%field.name%>" isList={<%field.isList%>} names={namesOf<%field.target%>} page="<%field.targetPage%>" value={value} onChange={onChange} />
%% end
            )}
          />
%% else
          <<%field.element%>
            %% include input.inc
            placeholder="Enter <%field.words%>"
            {...form.register('<%field.inputName%>')}
          />
%% end
%% end
          <p role="alert" className="mt-1 text-sm text-red-600 empty:hidden">{form.formState.errors.<%field.inputName%>?.message}</p>
        </div>
%% end
        <div className="flex justify-end gap-2 pt-2">
          <button type="button" onClick={() => leave(pathToList('<%entity.page%>'))} className="rounded-lg bg-gray-200 px-4 py-2 hover:bg-gray-300">Cancel</button>
          <button type="submit" disabled={isSubmitting} className="rounded-lg bg-blue-600 px-4 py-2 text-white hover:bg-blue-700 disabled:opacity-50">
            {isSubmitting ? 'Saving...' : isEdit ? 'Update' : 'Create'}
          </button>
        </div>
      </form>
    </PageLayout>
  );
}

%% if entity.hasDates
import { toDay } from '@/config/api';
%% end
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';
%% if entity.references
import ReferenceInput from '@/components/ui/ReferenceInput';
import { idsOf } from '@/api/names';
%% include nameHooks.inc
%% end

interface Props {
  value: Partial<Item>;
  onChange: (value: Partial<Item>) => void;
}

// For pages that you add. The website's own form is in src/pages/<%entity.name%>FormPage.tsx.
%% if entity.fields
export default function <%entity.name%>Form({ value: item, onChange }: Props) {
  const change = (name: keyof Item, value: unknown) => onChange({ ...item, [name]: value });
  %% include shared/api/namesInUse.inc

%% else
export default function <%entity.name%>Form(_: Props) {
%% end
  return (
    <div className="space-y-4">
%% for field in entity.fields
      <div>
%% if field.isBoolean
        <label className="flex items-center gap-2 text-sm font-medium text-gray-700">
          <input
            %% include input.inc
            checked={<%field.formValue%>}
            onChange={({ target }) => change('<%field.name%>', <%field.changed%>)}
          />
          <%field.label%>
        </label>
%% else
        %% include label.inc
%% if field.target
        <ReferenceInput
          id="field-<%field.name%>"
          isList={<%field.isList%>}
          isReadOnly={<%field.isReadOnly%>}
          names={namesOf<%field.target%>}
          page="<%field.targetPage%>"
%% if field.isReadOnly
          owner={item.id ? `<%field.ownerField%>=${item.id}` : ''}
%% end
          value={<%field.formValue%>}
          onChange={(ids) => change('<%field.name%>', <%field.chosen%>)}
        />
%% else
        <<%field.element%>
          %% include input.inc
%% if field.placeholder
          placeholder="<%field.placeholder%>"
%% end
%% if field.isList
          defaultValue={<%field.formValue%>}
%% else
          value={<%field.formValue%>}
%% end
          onChange={({ target }) => change('<%field.name%>', <%field.changed%>)}
        />
%% end
%% end
      </div>
%% end
    </div>
  );
}

import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';

interface Props {
  value: Partial<Item>;
  onChange: (value: Partial<Item>) => void;
}

%% if entity.fields
export default function <%entity.name%>Form({ value: item, onChange }: Props) {
  const change = (name: keyof Item, value: unknown) => onChange({ ...item, [name]: value });

%% else
export default function <%entity.name%>Form(_: Props) {
%% end
  return (
    <div className="space-y-4">
%% for field in entity.fields
      <div>
        %% include label.inc
        <input
          %% include input.inc
%% if field.placeholder
          placeholder="<%field.placeholder%>"
%% end
%% if field.isBoolean
          checked={<%field.formValue%>}
%% elif field.isList
          defaultValue={<%field.formValue%>}
%% else
          value={<%field.formValue%>}
%% end
          onChange={({ target }) => change('<%field.name%>', <%field.changed%>)}
        />
      </div>
%% end
    </div>
  );
}

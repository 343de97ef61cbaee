//
// <%name%>.ts
// Generated TypeScript interface
//
%% for other in imports
import type { <%other.name%> } from './<%other.file%>';
%% end
%% if imports

%% end
export interface <%name%> {
  id: string;
%% for field in fields
  <%field.name%><%field.optional%>: <%field.type%>;
%% end
}

/// Create a new <%name%> with default values
export function create<%name%>(overrides?: <%partial%><<%name%>>): <%name%> {
  return {
    id: `${<%date%>.now()}-${Math.random().toString(36).slice(2)}`,
%% for field in fields
%% if field.default
    <%field.name%>: <%field.default%>,
%% end
%% end
    ...overrides,
  };
}

/// What each field holds, by an example. A reference, the id of another item, has null.
create<%name%>.examples = {
%% for field in fields
  <%field.name%>: <%field.example%>,
%% end
} as object;

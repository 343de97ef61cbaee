//
// <%name%>.ts
// Generated TypeScript interface
//
export interface <%name%> {
%% for field in fields
  <%field.name%><%field.optional%>: <%field.type%>;
%% end
}

/// Create a new <%name%> with default values
export function create<%name%>(overrides?: <%partial%><<%name%>>): <%name%> {
  return {
%% for field in fields
    <%field.name%>: <%field.default%>,
%% end
    ...overrides,
  };
}

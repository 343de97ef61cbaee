import { z } from 'zod';

// For forms that you add. The rules of the website's own form are in src/pages/<%entity.name%>FormPage.tsx.
export const <%entity.lower%>Schema = z.object({
%% for field in entity.fields
%% if field.maxLength
%% if field.isRequired
  <%field.name%>: <%field.schema%>.max(<%field.maxLength%>, '<%field.label%> is too long'),
%% else
  <%field.name%>: z.string().max(<%field.maxLength%>, '<%field.label%> is too long').optional(),
%% end
%% else
  <%field.name%>: <%field.schema%>,
%% end
%% end
});

export type <%entity.name%>FormData = z.infer<typeof <%entity.lower%>Schema>;

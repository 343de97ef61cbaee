import { z } from 'zod';

export const <%entity.lower%>Schema = z.object({
%% for field in entity.fields
  <%field.name%>: <%field.schema%>,
%% end
});

export type <%entity.name%>FormData = z.infer<typeof <%entity.lower%>Schema>;

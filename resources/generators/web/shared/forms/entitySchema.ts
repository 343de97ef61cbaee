import { z } from 'zod';

%% if family.isVue
// For forms that you add. The rules of the website's own form are in src/views/<%entity.name%>FormView.vue.
%% end
export const <%entity.lower%>Schema = z.object({
%% for field in entity.fields
  <%field.name%>: <%field.schema%>,
%% end
});

export const create<%entity.name%>Schema = <%entity.lower%>Schema;

/** For partial updates, which may contain only some of the fields. */
export const update<%entity.name%>Schema = <%entity.lower%>Schema.partial();

export type <%entity.name%>FormData = z.infer<typeof <%entity.lower%>Schema>;

import { z } from 'zod';

/** Zod validation schema for <%entity.name%> */
export const <%entity.lower%>Schema = z.object({
%% for field in entity.fields
  <%field.name%>: <%field.schema%>,
%% end
});

/** Schema for creating a new <%entity.name%> (excludes id and timestamps) */
export const create<%entity.name%>Schema = <%entity.lower%>Schema;

/** Schema for updating an existing <%entity.name%> (all fields optional) */
export const update<%entity.name%>Schema = <%entity.lower%>Schema.partial();

/** TypeScript type inferred from the schema */
export type <%entity.name%>FormData = z.infer<typeof <%entity.lower%>Schema>;

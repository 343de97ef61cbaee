import { createQuery, createMutation, useQueryClient } from '@tanstack/svelte-query';
import { browser } from '$app/environment';
import { getAll<%entity.many%>, get<%entity.name%>ById, create<%entity.one%>, update<%entity.name%>, delete<%entity.name%> } from '$lib/api/<%entity.module%>';
%% if entity.namesake
import { readNames } from '$lib/api/names';
%% else
import { namesOf } from '$lib/api/names';
%% end
import type { <%entity.name%> as Item } from '$lib/types/<%entity.name%>';

const QUERY_KEY = '<%entity.lower%>';

/** Call the functions in this file while a component is being initialized. */
export function use<%entity.many%>() {
  return createQuery<Item[]>({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%> });
}

%% if entity.namesake
%% else
const toNames = (items: Item[]) => namesOf(items, [<%entity.namingFields%>]);

%% end
/** Returns a query for the names of all <%entity.pluralLower|comment%>, for references to them. */
export function useNamesOf<%entity.name%>() {
%% if entity.namesake
  return createQuery({ queryKey: [QUERY_KEY, 'names'], queryFn: async () => readNames('<%entity.name%>', await getAll<%entity.many%>()) });
%% else
  return createQuery({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%>, select: toNames });
%% end
}

export function create<%entity.name%>Query(id: number) {
  return createQuery<Item>({ queryKey: [QUERY_KEY, id], queryFn: () => get<%entity.name%>ById(id), enabled: browser && !!id });
}

export function useCreate<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: (data: Omit<Item, 'id' | 'createdAt'>) => create<%entity.one%>(data),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

export function useUpdate<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: ({ id, data, shown }: { id: number; data: Partial<Item>; shown?: Item }) => update<%entity.name%>(id, data, shown),
    // Also invalidates each record, because its key starts with the key of the list.
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

export function useDelete<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: (id: number) => delete<%entity.name%>(id),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

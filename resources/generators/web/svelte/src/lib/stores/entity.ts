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

/**
 * Query hook for all <%entity.pluralLower|comment%>
 * Must be called during component initialization
 */
export function use<%entity.many%>() {
  return createQuery<Item[]>({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%> });
}

%% if entity.namesake
%% else
const toNames = (items: Item[]) => namesOf(items, [<%entity.namingFields%>]);

%% end
/** Query hook for what all <%entity.pluralLower|comment%> are called */
export function useNamesOf<%entity.name%>() {
%% if entity.namesake
  return createQuery({ queryKey: [QUERY_KEY, 'names'], queryFn: async () => readNames('<%entity.name%>', await getAll<%entity.many%>()) });
%% else
  return createQuery({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%>, select: toNames });
%% end
}

/** Create a query store for a single <%entity.lower%> by ID */
export function create<%entity.name%>Query(id: number) {
  return createQuery<Item>({ queryKey: [QUERY_KEY, id], queryFn: () => get<%entity.name%>ById(id), enabled: browser && !!id });
}

/** Mutation for creating a new <%entity.lower%> */
export function useCreate<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: (data: Omit<Item, 'id' | 'createdAt'>) => create<%entity.one%>(data),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

/** Mutation for updating an existing <%entity.lower%> */
export function useUpdate<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: ({ id, data }: { id: number; data: Partial<Item> }) => update<%entity.name%>(id, data),
    // The list's key is the beginning of each record's, so this covers both.
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

/** Mutation for deleting a <%entity.lower%> */
export function useDelete<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: (id: number) => delete<%entity.name%>(id),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

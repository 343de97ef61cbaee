import { createQuery, createMutation, useQueryClient } from '@tanstack/svelte-query';
import { browser } from '$app/environment';
import { getAll<%entity.many%>, get<%entity.name%>ById, create<%entity.one%>, update<%entity.name%>, delete<%entity.name%> } from '$lib/api/<%entity.module%>';
import { namesOf } from '$lib/api/names';
import type { <%entity.name%> as Item } from '$lib/types/<%entity.name%>';

const QUERY_KEY = '<%entity.lower%>';

/**
 * Query hook for all <%entity.pluralLower|comment%>
 * Must be called during component initialization
 */
export function use<%entity.many%>() {
  return createQuery<Item[]>({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%> });
}

const toNames = (items: Item[]) => namesOf(items, [<%entity.namingFields%>]);

/** Query hook for what all <%entity.pluralLower|comment%> are called */
export function useNamesOf<%entity.name%>() {
  return createQuery({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%>, select: toNames });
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

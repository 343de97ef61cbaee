import { createQuery, createMutation, keepPreviousData, useQueryClient } from '@tanstack/svelte-query';
import { derived, type Readable } from 'svelte/store';
import { browser } from '$app/environment';
import {
  getAll<%entity.many%>, get<%entity.many%>Page, get<%entity.name%>ById, get<%entity.name%>Details, create<%entity.one%>, update<%entity.name%>, delete<%entity.name%>,
} from '$lib/api/<%entity.module%>';
import { readNames } from '$lib/api/names';
import type { <%entity.name%> as Item } from '$lib/types/<%entity.name%>';

const QUERY_KEY = '<%entity.lower%>';

/** Call the functions in this file while a component is being initialized. */
export function use<%entity.many%>() {
  return createQuery<Item[]>({ queryKey: [QUERY_KEY], queryFn: getAll<%entity.many%> });
}

/** Returns a query for a page of the list, and the names of the records that it refers to. Page 1 has the newest records. */
export function use<%entity.many%>Page(number: Readable<number>, size?: number) {
  return createQuery(
    derived(number, (number) => ({
      queryKey: [QUERY_KEY, 'page', number, size],
      queryFn: () => get<%entity.many%>Page(number, size),
      placeholderData: keepPreviousData,
    })),
  );
}

/** Returns a query for the names of all <%entity.pluralLower|comment%>, for references to them. */
export function useNamesOf<%entity.name%>() {
  return createQuery({ queryKey: [QUERY_KEY, 'names'], queryFn: () => readNames('<%entity.name%>') });
}

export function create<%entity.name%>Query(id: number) {
  return createQuery<Item>({ queryKey: [QUERY_KEY, id], queryFn: () => get<%entity.name%>ById(id), enabled: browser && !!id });
}

/** Returns a query for a record, and the names of the records that it refers to. */
export function create<%entity.name%>DetailsQuery(id: number) {
  return createQuery({ queryKey: [QUERY_KEY, id, 'details'], queryFn: () => get<%entity.name%>Details(id), enabled: browser && !!id });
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
    onSuccess: () => void queryClient.invalidateQueries(), // other lists may show the record's name
  });
}

export function useDelete<%entity.name%>() {
  const queryClient = useQueryClient();
  return createMutation({
    mutationFn: (id: number) => delete<%entity.name%>(id),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: [QUERY_KEY] }),
  });
}

import { keepPreviousData, useQuery, useMutation, useQueryClient } from '@tanstack/react-query';
import {
  get<%entity.many%>, get<%entity.many%>Page, get<%entity.name%>, get<%entity.name%>Details, create<%entity.name%>, update<%entity.name%>, delete<%entity.name%>,
} from '@/api/<%entity.lower%>Api';
import { readNames } from '@/api/names';
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';

const LIST_KEY = ['<%entity.lower%>s'];

export function use<%entity.many%>() {
  return useQuery<Item[]>({ queryKey: LIST_KEY, queryFn: get<%entity.many%> });
}

/** Returns a page of the list, and the names of the records that it refers to. Page 1 has the newest records. */
export function use<%entity.many%>Page(number: number, size?: number) {
  return useQuery({ queryKey: [...LIST_KEY, number, size], queryFn: () => get<%entity.many%>Page(number, size), placeholderData: keepPreviousData });
}

/** Returns the names of all <%entity.pluralLower|comment%>, for references to them. */
export function useNamesOf<%entity.name%>() {
  return useQuery({ queryKey: [...LIST_KEY, 'names'], queryFn: () => readNames('<%entity.name%>') });
}

export function use<%entity.one%>(id: number) {
  return useQuery<Item>({ queryKey: ['<%entity.lower%>', id], queryFn: () => get<%entity.name%>(id), enabled: !!id });
}

/** Returns a record, and the names of the records that it refers to. */
export function use<%entity.name%>Details(id: number) {
  return useQuery({ queryKey: ['<%entity.lower%>', id, 'details'], queryFn: () => get<%entity.name%>Details(id), enabled: !!id });
}

export function useCreate<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({ mutationFn: create<%entity.name%>, onSuccess: () => queryClient.invalidateQueries({ queryKey: LIST_KEY }) });
}

export function useUpdate<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: ({ id, data, shown }: { id: number; data: Partial<Item>; shown?: Item }) => update<%entity.name%>(id, data, shown),
    onSuccess: () => void queryClient.invalidateQueries(), // other lists may show the record's name
  });
}

export function useDelete<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({ mutationFn: delete<%entity.name%>, onSuccess: () => void queryClient.invalidateQueries({ queryKey: LIST_KEY }) });
}

import { useQuery, useMutation, useQueryClient } from '@tanstack/vue-query';
import { get<%entity.many%>, get<%entity.name%>, create<%entity.name%>, update<%entity.name%>, delete<%entity.name%> } from '@/api/<%entity.lower%>Api';
%% if entity.namesake
import { readNames } from '@/api/names';
%% else
import { namesOf } from '@/api/names';
%% end
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';

const LIST_KEY = ['<%entity.lower%>s'];

export function use<%entity.many%>() {
  return useQuery({ queryKey: LIST_KEY, queryFn: get<%entity.many%> });
}

/** Returns the names of all <%entity.pluralLower|comment%>, for references to them. */
export function useNamesOf<%entity.name%>() {
%% if entity.namesake
  return useQuery({ queryKey: [...LIST_KEY, 'names'], queryFn: async () => readNames('<%entity.name%>', await get<%entity.many%>()) });
%% else
  return useQuery({ queryKey: LIST_KEY, queryFn: get<%entity.many%>, select: (items) => namesOf(items, [<%entity.namingFields%>]) });
%% end
}

export function use<%entity.one%>(id: number) {
  return useQuery({ queryKey: ['<%entity.lower%>', id], queryFn: () => get<%entity.name%>(id), enabled: !!id });
}

export function useCreate<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: (data: Omit<Item, 'id' | 'createdAt'>) => create<%entity.name%>(data),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: LIST_KEY }),
  });
}

export function useUpdate<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: ({ id, data, shown }: { id: number; data: Partial<Item>; shown?: Item }) => update<%entity.name%>(id, data, shown),
    onSuccess: (_, variables) => {
      queryClient.invalidateQueries({ queryKey: LIST_KEY });
      queryClient.invalidateQueries({ queryKey: ['<%entity.lower%>', variables.id] });
    },
  });
}

export function useDelete<%entity.name%>() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: (id: number) => delete<%entity.name%>(id),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: LIST_KEY }),
  });
}

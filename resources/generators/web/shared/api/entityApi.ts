import client from './client';
%% if family.isSvelte
import type { <%entity.name%> as Item } from '$lib/types/<%entity.name%>';
import { toApiObject, fromApiObject } from './config';
%% elif family.isVue
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';
import { toApiObject, fromApiObject } from '@/config/api';
%% else
import type { <%entity.name%> as Item } from '../types/<%entity.name%>';
import { toApiObject, fromApiObject } from '../config/api';
%% end

const ENDPOINT = '<%entity.endpoint%>';

interface ApiResponse<T> {
  data: T;
  success: boolean;
}

// Serialize the body here, because axios would leave out a field named `constructor`.
const toJson = (data: object) => JSON.stringify(toApiObject(data));

%% if family.isSvelte
export async function getAll<%entity.many%>(): Promise<Item[]> {
%% else
export async function get<%entity.many%>(): Promise<Item[]> {
%% end
  const response = await client.get<ApiResponse<object[]>>(ENDPOINT);
  return (response.data.data ?? []).map((item) => fromApiObject<Item>(item));
}

%% if family.isSvelte
export async function get<%entity.name%>ById(id: number): Promise<Item> {
%% else
export async function get<%entity.name%>(id: number): Promise<Item> {
%% end
  const response = await client.get<ApiResponse<object>>(`${ENDPOINT}/${id}`);
  return fromApiObject<Item>(response.data.data);
}

%% if family.isSvelte
export async function create<%entity.one%>(data: Omit<Item, 'id' | 'createdAt'>): Promise<Item> {
%% else
export async function create<%entity.name%>(data: Omit<Item, 'id' | 'createdAt'>): Promise<Item> {
%% end
  const response = await client.post<ApiResponse<object>>(ENDPOINT, toJson(data));
  return fromApiObject<Item>(response.data.data);
}

export async function update<%entity.name%>(id: number, data: Partial<Item>): Promise<Item> {
  const response = await client.put<ApiResponse<object>>(`${ENDPOINT}/${id}`, toJson(data));
  return fromApiObject<Item>(response.data.data);
}

export async function delete<%entity.name%>(id: number): Promise<void> {
  await client.delete(`${ENDPOINT}/${id}`);
}

import client from './client';
import { readNamesFor } from './names';
import { readPage } from './pages';
%% if family.isSvelte
import type { <%entity.name%> as Item } from '$lib/types/<%entity.name%>';
import { fromApiObject, savedRecord, toApiObject, withShownLists } from './config';
%% elif family.isVue
import type { <%entity.name%> as Item } from '@/types/<%entity.name%>';
import { fromApiObject, savedRecord, toApiObject, withShownLists } from '@/config/api';
%% else
import type { <%entity.name%> as Item } from '../types/<%entity.name%>';
import { fromApiObject, savedRecord, toApiObject, withShownLists } from '../config/api';
%% end

const ENDPOINT = '<%entity.endpoint%>';

%% include labels.inc

%% include references.inc

interface ApiResponse<T> {
  data: T;
  success: boolean;
  total?: number;
}

// Serialize the body here, because axios would leave out a field named `constructor`.
const toJson = (data: object) => JSON.stringify(toApiObject(data));

async function read(query: string): Promise<{ data: Item[]; total?: number }> {
  const { data, total } = (await client.get<ApiResponse<object[]>>(ENDPOINT + query)).data;
  return { data: (data ?? []).map((item) => fromApiObject<Item>(item)), total };
}

%% if family.isSvelte
export async function getAll<%entity.many%>(): Promise<Item[]> {
%% else
export async function get<%entity.many%>(): Promise<Item[]> {
%% end
  return (await read('')).data;
}

/** Returns a page of the list, and the names of the records that it refers to. */
export async function get<%entity.many%>Page(number: number, size?: number) {
  const page = await readPage(read, number, size);
  return { ...page, names: await readNamesFor(page.records, REFERENCES, 10) };
}

%% if family.isSvelte
export async function get<%entity.name%>ById(id: number): Promise<Item> {
%% else
export async function get<%entity.name%>(id: number): Promise<Item> {
%% end
  const response = await client.get<ApiResponse<object>>(`${ENDPOINT}/${id}`);
  return fromApiObject<Item>(response.data.data);
}

/** Returns a record, and the names of the records that it refers to. */
export async function get<%entity.name%>Details(id: number) {
%% if family.isSvelte
  const item = await get<%entity.name%>ById(id);
%% else
  const item = await get<%entity.name%>(id);
%% end
  return { item, names: await readNamesFor([item], REFERENCES) };
}

%% if family.isSvelte
export async function create<%entity.one%>(data: Omit<Item, 'id' | 'createdAt'>): Promise<Item> {
%% else
export async function create<%entity.name%>(data: Omit<Item, 'id' | 'createdAt'>): Promise<Item> {
%% end
  const response = await client.post<ApiResponse<object>>(ENDPOINT, toJson(data));
  return savedRecord(data, response.data.data, LABELS);
}

/** If you pass the record as the user saw it, changes that someone else has made to the same lists aren't lost. */
export async function update<%entity.name%>(id: number, data: Partial<Item>, shown?: Item): Promise<Item> {
  const response = await client.put<ApiResponse<object>>(`${ENDPOINT}/${id}`, toJson(shown ? withShownLists(data, shown) : data));
  return savedRecord(data, response.data.data, LABELS);
}

export async function delete<%entity.name%>(id: number): Promise<void> {
  await client.delete(`${ENDPOINT}/${id}`);
}

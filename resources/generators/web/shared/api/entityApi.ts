import client from './client';
import type { <%entity.name%> } from '../types/<%entity.name%>';
import { toApiObject, fromApiObject } from '../config/api';

const ENDPOINT = '<%entity.endpoint%>';

interface ApiResponse<T> {
  data: T;
  success: boolean;
}

/** Get all <%entity.pluralLower|comment%> */
export async function get<%entity.many%>(): Promise<<%entity.name%>[]> {
  const response = await client.get<ApiResponse<object[]>>(ENDPOINT);
  return (response.data.data ?? []).map((item) => fromApiObject<<%entity.name%>>(item));
}

/** Get a single <%entity.lower%> by ID */
export async function get<%entity.name%>(id: number): Promise<<%entity.name%>> {
  const response = await client.get<ApiResponse<object>>(`${ENDPOINT}/${id}`);
  return fromApiObject<<%entity.name%>>(response.data.data);
}

/** Create a new <%entity.lower%> */
export async function create<%entity.name%>(data: Omit<<%entity.name%>, 'id' | 'createdAt'>): Promise<<%entity.name%>> {
  const response = await client.post<ApiResponse<object>>(ENDPOINT, toApiObject(data));
  return fromApiObject<<%entity.name%>>(response.data.data);
}

/** Update an existing <%entity.lower%> */
export async function update<%entity.name%>(id: number, data: Partial<<%entity.name%>>): Promise<<%entity.name%>> {
  const response = await client.put<ApiResponse<object>>(`${ENDPOINT}/${id}`, toApiObject(data));
  return fromApiObject<<%entity.name%>>(response.data.data);
}

/** Delete a <%entity.lower%> */
export async function delete<%entity.name%>(id: number): Promise<void> {
  await client.delete(`${ENDPOINT}/${id}`);
}

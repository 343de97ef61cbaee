import { Injectable, inject } from '@angular/core';
import { HttpClient } from '@angular/common/http';
import { Observable, map, timeout } from 'rxjs';
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';
import { toBackendKeys, toFrontendKeys, toFrontendArray } from './api.config';

interface ApiResponse<T> {
  data: T;
  success: boolean;
}

const TIMEOUT_MS = 10000;

function toRecord(request: Observable<ApiResponse<object>>): Observable<Item> {
  return request.pipe(timeout(TIMEOUT_MS), map((response) => toFrontendKeys<Item>(response.data)));
}

@Injectable({ providedIn: 'root' })
export class <%entity.name%>Service {
  private readonly http = inject(HttpClient);
  private readonly endpoint = '/api<%entity.endpoint%>';

  getAll(): Observable<Item[]> {
    return this.http.get<ApiResponse<object[]>>(this.endpoint).pipe(timeout(TIMEOUT_MS), map((response) => toFrontendArray<Item>(response.data)));
  }

  getById(id: number): Observable<Item> {
    return toRecord(this.http.get<ApiResponse<object>>(`${this.endpoint}/${id}`));
  }

  create(data: Omit<Item, 'id' | 'createdAt'>): Observable<Item> {
    return toRecord(this.http.post<ApiResponse<object>>(this.endpoint, toBackendKeys(data)));
  }

  update(id: number, data: Partial<Item>): Observable<Item> {
    return toRecord(this.http.put<ApiResponse<object>>(`${this.endpoint}/${id}`, toBackendKeys(data)));
  }

  delete(id: number): Observable<void> {
    return this.http.delete<void>(`${this.endpoint}/${id}`).pipe(timeout(TIMEOUT_MS));
  }
}

import { Injectable, inject } from '@angular/core';
import { HttpClient } from '@angular/common/http';
import { Observable, map, of, switchMap, timeout } from 'rxjs';
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';
import { savedRecord, toBackendKeys, toFrontendKeys, toFrontendArray, withCurrentLists } from './api.config';

interface ApiResponse<T> {
  data: T;
  success: boolean;
}

const TIMEOUT_MS = 10000;

%% include shared/api/labels.inc

@Injectable({ providedIn: 'root' })
export class <%entity.name%>Service {
  private readonly http = inject(HttpClient);
  private readonly endpoint = '/api<%entity.endpoint%>';

  getAll(): Observable<Item[]> {
    return this.http.get<ApiResponse<object[]>>(this.endpoint).pipe(timeout(TIMEOUT_MS), map((response) => toFrontendArray<Item>(response.data)));
  }

  getById(id: number): Observable<Item> {
    return this.http.get<ApiResponse<object>>(`${this.endpoint}/${id}`).pipe(timeout(TIMEOUT_MS), map((response) => toFrontendKeys<Item>(response.data)));
  }

  create(data: Omit<Item, 'id' | 'createdAt'>): Observable<Item> {
    return this.save('POST', this.endpoint, data);
  }

  /** If you pass the record as the user saw it, changes that someone else has made to the same lists aren't lost. */
  update(id: number, data: Partial<Item>, shown?: Item): Observable<Item> {
    const hasLists = shown && Object.values(data).some(Array.isArray);
    const changes = hasLists ? this.getById(id).pipe(map((current) => withCurrentLists(data, shown, current))) : of(data);
    return changes.pipe(switchMap((merged) => this.save('PUT', `${this.endpoint}/${id}`, merged)));
  }

  delete(id: number): Observable<void> {
    return this.http.delete<void>(`${this.endpoint}/${id}`).pipe(timeout(TIMEOUT_MS));
  }

  private save(method: string, url: string, data: object): Observable<Item> {
    return this.http
      .request<ApiResponse<object>>(method, url, { body: toBackendKeys(data) })
      .pipe(timeout(TIMEOUT_MS), map((response) => savedRecord<Item>(data, response.data, LABELS)));
  }
}

import { Injectable, inject } from '@angular/core';
import { HttpClient } from '@angular/common/http';
import { Observable, firstValueFrom, from, map, switchMap, timeout } from 'rxjs';
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';
import { savedRecord, toBackendKeys, toFrontendKeys, toFrontendArray, withShownLists } from './api.config';
import { readPage } from './pages';
import { RecordNamesService } from './record-names.service';

interface ApiResponse<T> {
  data: T;
  success: boolean;
  total?: number;
}

const TIMEOUT_MS = 10000;

%% include shared/api/labels.inc

%% include shared/api/references.inc

@Injectable({ providedIn: 'root' })
export class <%entity.name%>Service {
  private readonly http = inject(HttpClient);
  private readonly names = inject(RecordNamesService);
  private readonly endpoint = '/api<%entity.endpoint%>';

  getAll(): Observable<Item[]> {
    return this.read('').pipe(map(({ data }) => data));
  }

  /** Returns a page of the list, and loads the names of the records that it refers to. Page 1 has the newest records. */
  getPage(number: number, size?: number) {
    return from(readPage((query) => firstValueFrom(this.read(query)), number, size)).pipe(
      switchMap((page) => this.names.loadFor(page.records, REFERENCES, 10).then(() => page)),
    );
  }

  getById(id: number): Observable<Item> {
    return this.http.get<ApiResponse<object>>(`${this.endpoint}/${id}`).pipe(timeout(TIMEOUT_MS), map((response) => toFrontendKeys<Item>(response.data)));
  }

  /** Returns a record, and loads the names of the records that it refers to. */
  getDetails(id: number): Observable<Item> {
    return this.getById(id).pipe(switchMap((item) => this.names.loadFor([item], REFERENCES).then(() => item)));
  }

  create(data: Omit<Item, 'id' | 'createdAt'>): Observable<Item> {
    return this.save('POST', this.endpoint, data);
  }

  /** If you pass the record as the user saw it, changes that someone else has made to the same lists aren't lost. */
  update(id: number, data: Partial<Item>, shown?: Item): Observable<Item> {
    return this.save('PUT', `${this.endpoint}/${id}`, data, shown && withShownLists(data, shown));
  }

  delete(id: number): Observable<void> {
    return this.http.delete<void>(`${this.endpoint}/${id}`).pipe(timeout(TIMEOUT_MS));
  }

  private read(query: string): Observable<{ data: Item[]; total?: number }> {
    return this.http
      .get<ApiResponse<object[]>>(this.endpoint + query)
      .pipe(timeout(TIMEOUT_MS), map(({ data, total }) => ({ data: toFrontendArray<Item>(data), total })));
  }

  private save(method: string, url: string, data: object, body = data): Observable<Item> {
    return this.http
      .request<ApiResponse<object>>(method, url, { body: toBackendKeys(body) })
      .pipe(timeout(TIMEOUT_MS), map((response) => savedRecord<Item>(data, response.data, LABELS)));
  }
}

import { Injectable, inject, signal } from '@angular/core';
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { Observable, catchError, firstValueFrom, map, timeout } from 'rxjs';
import { toFrontendKeys } from './api.config';

%% include shared/api/names.inc

@Injectable({ providedIn: 'root' })
export class RecordNamesService {
  private readonly http = inject(HttpClient);
  private readonly known = signal(new Map<string, Names>());

  /** A page that shows references to these entities asks for their names once, when it opens. */
  load(...references: string[]): void {
    for (const entity of references) {
      const [, endpoint, field] = entities.get(entity) ?? ['', '/users', 'username'];
      (endpoint === '/users' ? this.readAccounts() : this.read<object[]>(endpoint)).subscribe({
        next: (records) => this.known.update((known) => new Map(known).set(entity, namesOf(records.map(toFrontendKeys<object>), field))),
        error: () => {}, // the numbers have to do
      });
    }
  }

  of(entity: string): Names | undefined {
    return this.known().get(entity);
  }

  textOf(entity: string, reference: unknown): string {
    return nameOf(this.of(entity), reference);
  }

  /** "Failed to delete. Loan Drill refers to it": the failure, and the backend's reason if it gave one. */
  async explain(failure: string, error: unknown): Promise<string> {
    const reason: unknown = error instanceof HttpErrorResponse ? error.error?.error : undefined;
    if (!reason || typeof reason !== 'string') return `${failure}<%backend.need%>`;
    return `${failure}. ${await withNames(reason, (path) => firstValueFrom(this.read<object>(path).pipe(map(toFrontendKeys<object>))))}`;
  }

  /** Only administrators see all. */
  private readAccounts(): Observable<object[]> {
    return this.read<object[]>('/users').pipe(catchError(() => this.read<object>('/auth/me').pipe(map((me) => [me]))));
  }

  private read<T>(path: string): Observable<T> {
    return this.http.get<{ data: T }>(`/api${path}`).pipe(timeout(10000), map(({ data }) => data));
  }
}

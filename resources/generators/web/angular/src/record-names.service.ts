import { Injectable, inject, signal } from '@angular/core';
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { Observable, catchError, firstValueFrom, map, switchMap, timeout } from 'rxjs';
import { UnsavedFieldsError, toFrontendKeys } from './api.config';

%% include shared/api/names.inc

/** Adds the server's error message, if there is one: "Error loading data. No response from the server" */
export function failureOf(what: string, error: unknown): string {
  if (error instanceof UnsavedFieldsError) return error.message;
  // Any record may be missing, but a whole list is missing only if it was added after the server was started.
  if (error instanceof HttpErrorResponse && error.status === 404 && !/\/\d+$/.test(error.url ?? '')) return `${what}. Restart the server, then try again.`;
  const reason: unknown = error instanceof HttpErrorResponse ? error.error?.error : undefined;
  return `${what}. ${reason && typeof reason === 'string' ? withAdvice(reason) : 'No response from the server<%backend.need%>'}`;
}

@Injectable({ providedIn: 'root' })
export class RecordNamesService {
  private readonly http = inject(HttpClient);
  private readonly known = signal(new Map<string, Names>());

  /** Loads the names of these entities. Call this when you open a page that refers to them. */
  load(...references: string[]): void {
    for (const entity of references) {
      const [, endpoint] = entities.get(entity) ?? ['', '/users'];
      (endpoint === '/users' ? this.readAccounts() : this.read<object[]>(endpoint))
        .pipe(switchMap((records) => namesIn(entity, records.map(toFrontendKeys<object>), this.readRecords)))
        .subscribe({
          next: (names) => this.known.update((known) => new Map(known).set(entity, names)),
          error: () => {}, // show the ids instead
        });
    }
  }

  of(entity: string): Names | undefined {
    return this.known().get(entity);
  }

  textOf(entity: string, reference: unknown): string {
    return nameOf(this.of(entity), reference);
  }

  /** Like `failureOf`, but with names instead of ids: "Failed to delete. Loan Drill refers to it" */
  explain(what: string, error: unknown): Promise<string> {
    return withNames(failureOf(what, error), this.readRecords);
  }

  /** Formats a number for the browser's locale, unlike Angular's pipes, which use American formats. Years don't get a separator. */
  numberText(value: number | null | undefined, decimals = 0): string {
    return value?.toLocaleString(undefined, { minimumFractionDigits: decimals, useGrouping: decimals > 0 || value >= 10000 }) ?? '';
  }

  dayText(date: string | null | undefined): string {
    return date ? new Date(date).toLocaleDateString(undefined, { dateStyle: 'medium' }) : '';
  }

  private readonly readRecords: Read = async (path) =>
    [await firstValueFrom(this.read<object | object[]>(path))].flat().map(toFrontendKeys<object>);

  /** Returns all accounts, or only the user's own if the others are visible only to administrators. */
  private readAccounts(): Observable<object[]> {
    return this.read<object[]>('/users').pipe(catchError(() => this.read<object>('/auth/me').pipe(map((me) => [me]))));
  }

  private read<T>(path: string): Observable<T> {
    return this.http.get<{ data: T }>(`/api${path}`).pipe(timeout(10000), map(({ data }) => data));
  }
}

import { Injectable, inject, signal } from '@angular/core';
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, timeout } from 'rxjs';
import { toFrontendKeys } from './api.config';

%% include shared/api/names.inc

/** Adds the server's error message, if there is one: "Error loading data. No response from the server" */
export function failureOf(what: string, error: unknown): string {
  // Any record may be missing, but a whole list is missing only if it was added after the server was started.
  if (error instanceof HttpErrorResponse && error.status === 404 && !/\/\d+$/.test(error.url ?? '')) return `${what}. Restart the server, then try again.`;
  const reason: unknown = error instanceof HttpErrorResponse ? error.error?.error : undefined;
  return `${what}. ${reason && typeof reason === 'string' ? withAdvice(reason) : 'No response from the server<%backend.need%>'}`;
}

@Injectable({ providedIn: 'root' })
export class RecordNamesService {
  private readonly http = inject(HttpClient);
  private readonly known = signal(new Map<string, Names>());

  /** Loads the names of all records of these entities. Call this when you open a form that refers to them. */
  load(...references: string[]): void {
    for (const entity of references) {
      loadNames(entity, this.read)
        .then((names) => this.known.update((known) => new Map(known).set(entity, names)))
        .catch(() => {}); // show the ids instead
    }
  }

  /** Loads the names that `namesFor` returns. */
  async loadFor(records: object[], references: Record<string, string>, limit?: number): Promise<void> {
    const names = await namesFor(records, references, this.read, limit);
    this.known.update((known) => {
      const all = new Map(known);
      for (const [field, entity] of Object.entries(references)) all.set(entity, new Map([...(all.get(entity) ?? []), ...names[field]]));
      return all;
    });
  }

  of(entity: string): Names | undefined {
    return this.known().get(entity);
  }

  textOf(entity: string, reference: unknown, limit?: number): string {
    return nameOf(this.of(entity), reference, limit);
  }

  /** Like `failureOf`, but with names instead of ids: "Failed to delete. Loan Drill refers to it" */
  explain(what: string, error: unknown): Promise<string> {
    return withNames(failureOf(what, error), this.read);
  }

  /** Formats a number for the browser's locale, unlike Angular's pipes, which use American formats. Years don't get a separator. */
  numberText(value: number | null | undefined, decimals = 0): string {
    return value?.toLocaleString(undefined, { minimumFractionDigits: decimals, useGrouping: decimals > 0 || value >= 10000 }) ?? '';
  }

  dayText(date: string | null | undefined): string {
    return date ? new Date(date).toLocaleDateString(undefined, { dateStyle: 'medium' }) : '';
  }

  private readonly read: Read = async (path) => {
    const { data } = await firstValueFrom(this.http.get<{ data: object | object[] }>(`/api${path}`).pipe(timeout(10000)));
    return [data].flat().map(toFrontendKeys<object>);
  };
}

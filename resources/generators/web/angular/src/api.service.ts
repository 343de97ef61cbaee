import { Injectable, inject } from '@angular/core';
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { Observable, catchError, throwError } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ApiService {
  private readonly http = inject(HttpClient);
  private readonly baseUrl = '/api';

  get<T>(endpoint: string): Observable<T> {
    return this.http.get<T>(this.baseUrl + endpoint).pipe(catchError(this.handleError));
  }

  post<T>(endpoint: string, data: unknown): Observable<T> {
    return this.http.post<T>(this.baseUrl + endpoint, data).pipe(catchError(this.handleError));
  }

  put<T>(endpoint: string, data: unknown): Observable<T> {
    return this.http.put<T>(this.baseUrl + endpoint, data).pipe(catchError(this.handleError));
  }

  delete<T>(endpoint: string): Observable<T> {
    return this.http.delete<T>(this.baseUrl + endpoint).pipe(catchError(this.handleError));
  }

  private handleError(error: HttpErrorResponse): Observable<never> {
    const message =
      error.error instanceof ErrorEvent ? error.error.message || 'An error occurred' : `Error Code: ${error.status}\nMessage: ${error.message}`;
    console.error(message);
    return throwError(() => new Error(message));
  }
}

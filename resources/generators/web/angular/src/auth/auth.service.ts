import { Injectable } from '@angular/core';
import { HttpClient } from '@angular/common/http';
import { BehaviorSubject, Observable, catchError, delayWhen, finalize, first, map, of, shareReplay, switchMap, timeout, timer } from 'rxjs';
import { TokenService } from './token.service';
import { ApiResponse, LoginRequest, RegisterRequest, TokenResponse, User } from '../models/auth.model';

const API_URL = '/api';

/** `isUnanswered`: the backend is down or sent an error page, so it has refused nothing. */
type Answer<T> = ApiResponse<T> & { isUnanswered?: boolean };

@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly userSubject = new BehaviorSubject<User | null>(null);
  private readonly loadingSubject = new BehaviorSubject(false);
  private readonly errorSubject = new BehaviorSubject<string | null>(null);
  private readonly checkedSubject = new BehaviorSubject(true);
  private refreshing?: Observable<boolean>;

  readonly user$ = this.userSubject.asObservable();
  readonly isLoading$ = this.loadingSubject.asObservable();
  readonly error$ = this.errorSubject.asObservable();
  readonly isAuthenticated$ = this.user$.pipe(map(() => this.isAuthenticated));
  /** False while a stored token is being checked. */
  readonly isChecked$ = this.checkedSubject.asObservable();

  constructor(
    private http: HttpClient,
    private tokenService: TokenService,
  ) {
    if (tokenService.hasTokens()) this.checkAuth();
  }

  get user(): User | null {
    return this.userSubject.value;
  }

  /** Why the last request failed. */
  get error(): string | null {
    return this.errorSubject.value;
  }

  /** While the backend is down nobody is signed out, though the user may be unknown. */
  get isAuthenticated(): boolean {
    return this.tokenService.hasTokens();
  }

  /** The user, as soon as a stored token has been checked. */
  checkedUser(): Observable<User | null> {
    if (!this.user && this.isAuthenticated && this.checkedSubject.value) this.checkAuth();
    return this.isChecked$.pipe(first(Boolean), map(() => this.user));
  }

  login(credentials: LoginRequest): Observable<boolean> {
    this.begin();
    return this.send<TokenResponse>('POST', '/auth/login', credentials).pipe(
      map((answer) => {
        if (answer.success && answer.data) this.startSession(answer.data);
        return this.end(answer, 'Login failed');
      }),
    );
  }

  logout(): Observable<void> {
    return this.send('POST', '/auth/logout', {}).pipe(map(() => this.clearAuth()));
  }

  register(data: RegisterRequest): Observable<boolean> {
    this.begin();
    return this.send('POST', '/auth/register', data).pipe(map((answer) => this.end(answer, 'Registration failed')));
  }

  checkAuth(): void {
    this.checkedSubject.next(false);
    this.loadingSubject.next(true);
    this.send<User>('GET', '/auth/me')
      .pipe(switchMap(({ success, data }) => (success && data ? of(this.userSubject.next(data)) : this.refreshToken())))
      .subscribe(() => {
        this.loadingSubject.next(false);
        this.checkedSubject.next(true);
      });
  }

  /** Requests that fail together wait for the same refresh. */
  refreshToken(): Observable<boolean> {
    const refreshToken = this.tokenService.getRefreshToken();
    if (!refreshToken) {
      this.clearAuth();
      return of(false);
    }
    return (this.refreshing ??= this.send<TokenResponse>('POST', '/auth/refresh', { refreshToken }).pipe(
      // A refresh token works once. If another tab has used this one, the new tokens are about to be stored.
      delayWhen(({ success, isUnanswered }) => timer(success || isUnanswered ? 0 : 1000)),
      map(({ success, data, isUnanswered }) => {
        if (success && data) this.startSession(data);
        else if (isUnanswered) this.errorSubject.next('The server does not answer');
        else if (![null, refreshToken].includes(this.tokenService.getRefreshToken())) return true;
        else this.clearAuth();
        return success;
      }),
      finalize(() => (this.refreshing = undefined)),
      shareReplay(1),
    ));
  }

  forgotPassword(email: string): Observable<ApiResponse> {
    return this.send('POST', '/auth/forgot-password', { email });
  }

  resetPassword(token: string, password: string): Observable<boolean> {
    return this.send('POST', '/auth/reset-password', { token, password }).pipe(map((answer) => this.end(answer, 'Password reset failed')));
  }

  getUsers(): Observable<User[]> {
    return this.send<User[]>('GET', '/users').pipe(map((answer) => answer.data ?? []));
  }

  /** A blank password is left out. */
  updateUser(id: number, data: Partial<RegisterRequest>): Observable<boolean> {
    return this.send('PUT', `/users/${id}`, { ...data, password: data.password || undefined }).pipe(map((answer) => this.end(answer, 'Request failed')));
  }

  deleteUser(id: number): Observable<boolean> {
    return this.send('DELETE', `/users/${id}`).pipe(map((answer) => this.end(answer, 'Request failed')));
  }

  clearError(): void {
    this.errorSubject.next(null);
  }

  /** Never fails: an HTTP error becomes an answer without success. */
  private send<T>(method: string, path: string, body?: object): Observable<Answer<T>> {
    return this.http.request<ApiResponse<T>>(method, API_URL + path, { body }).pipe(
      timeout(10000),
      catchError(({ status, error }) => {
        const isRefusal = status >= 400 && status < 500 && typeof error === 'object';
        return of({ success: false, error: isRefusal ? error?.error : undefined, isUnanswered: !isRefusal });
      }),
    );
  }

  private begin(): void {
    this.loadingSubject.next(true);
    this.clearError();
  }

  private end(answer: Answer<unknown>, failure: string): boolean {
    this.errorSubject.next(answer.success ? null : answer.error || (answer.isUnanswered ? `${failure}. The server does not answer` : failure));
    this.loadingSubject.next(false);
    return answer.success;
  }

  private startSession({ accessToken, refreshToken, user }: TokenResponse): void {
    this.tokenService.setTokens(accessToken, refreshToken);
    this.userSubject.next(user);
    this.clearError();
  }

  private clearAuth(): void {
    this.tokenService.clearTokens();
    this.userSubject.next(null);
    this.loadingSubject.next(false);
    this.clearError();
  }
}

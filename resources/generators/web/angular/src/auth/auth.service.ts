import { Injectable } from '@angular/core';
import { HttpClient } from '@angular/common/http';
import { BehaviorSubject, Observable, catchError, delayWhen, finalize, first, map, of, shareReplay, switchMap, timeout, timer } from 'rxjs';
import { TokenService } from './token.service';
import { ApiResponse, LoginRequest, RegisterRequest, TokenResponse, User } from '../models/auth.model';

const API_URL = '/api';

/** `isUnanswered` means that the server is down or returned an error page, so it hasn't rejected the request. */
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

  /** The reason why the last request failed. */
  get error(): string | null {
    return this.errorSubject.value;
  }

  /** Stays true while the server is down, even if the user hasn't been loaded yet. */
  get isAuthenticated(): boolean {
    return this.tokenService.hasTokens();
  }

  /** Waits until a stored token has been checked, and returns the user. */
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

  /** Refreshes the access token. Several failed requests share one refresh. */
  refreshToken(): Observable<boolean> {
    const refreshToken = this.tokenService.getRefreshToken();
    if (!refreshToken) {
      this.clearAuth();
      return of(false);
    }
    return (this.refreshing ??= this.send<TokenResponse>('POST', '/auth/refresh', { refreshToken }).pipe(
      // A refresh token works only once. If another tab has used this one, that tab is about to store the new tokens.
      delayWhen(({ success, isUnanswered }) => timer(success || isUnanswered ? 0 : 1000)),
      map(({ success, data, isUnanswered }) => {
        if (success && data) this.startSession(data);
        else if (isUnanswered) this.errorSubject.next('No response from the server');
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

  /** If the password is empty, the user keeps the current one. */
  updateUser(id: number, data: Partial<RegisterRequest>): Observable<boolean> {
    return this.send('PUT', `/users/${id}`, { ...data, password: data.password || undefined }).pipe(map((answer) => this.end(answer, 'Request failed')));
  }

  deleteUser(id: number): Observable<boolean> {
    return this.send('DELETE', `/users/${id}`).pipe(map((answer) => this.end(answer, 'Request failed')));
  }

  clearError(): void {
    this.errorSubject.next(null);
  }

  /** Returns an unsuccessful response instead of throwing an error. */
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
    this.errorSubject.next(answer.success ? null : answer.error || (answer.isUnanswered ? `${failure}. No response from the server` : failure));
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

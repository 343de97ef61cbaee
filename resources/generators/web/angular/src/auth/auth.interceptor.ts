import { Injector, inject } from '@angular/core';
import { HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { NEVER, catchError, switchMap, throwError } from 'rxjs';
import { TokenService } from '../services/token.service';
import { AuthService } from '../services/auth.service';

%% include shared/api/signInRoutes.inc

export const authInterceptor: HttpInterceptorFn = (request, next) => {
  const tokenService = inject(TokenService);
  // AuthService sends a request while it's being created, so it can't be injected here.
  const injector = inject(Injector);

  const send = () => {
    const token = tokenService.getAccessToken();
    return next(token ? request.clone({ setHeaders: { Authorization: `Bearer ${token}` } }) : request);
  };

  return send().pipe(
    catchError((error) => {
      const failure = throwError(() => error);
      if (!(error instanceof HttpErrorResponse) || error.status !== 401 || SIGN_IN_ROUTES.test(request.url)) return failure;
      return injector.get(AuthService).refreshToken().pipe(
        switchMap((isRefreshed) => {
          if (isRefreshed) return send();
          if (tokenService.hasTokens() || request.url.includes('/auth/')) return failure;
          return NEVER; // don't show an error while the login page opens
        }),
      );
    }),
  );
};

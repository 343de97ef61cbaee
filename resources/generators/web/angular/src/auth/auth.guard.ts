import { Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
%% include guard.inc
export class AuthGuard implements CanActivate {
  constructor(private authService: AuthService, private router: Router) {}

  canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean | UrlTree> {
    const requiredRole = route.data['requiredRole'];
    return this.authService.checkedUser().pipe(
      map((user) => {
        if (!this.authService.isAuthenticated) return this.router.createUrlTree(['/login'], { queryParams: { redirect: state.url } });
        return !requiredRole || requiredRole === user?.role || this.router.createUrlTree(['/']);
      }),
    );
  }
}

import { Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, UrlTree } from '@angular/router';
%% include guard.inc
export class RoleGuard implements CanActivate {
  constructor(private authService: AuthService, private router: Router) {}

  canActivate(route: ActivatedRouteSnapshot): Observable<boolean | UrlTree> {
    const allowedRoles: string[] | undefined = route.data['allowedRoles'];
    return this.authService
      .checkedUser()
      .pipe(map((user) => !allowedRoles || (!!user && allowedRoles.includes(user.role)) || this.router.createUrlTree(['/'])));
  }
}

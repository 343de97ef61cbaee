%% if app.hasAuth
import { CanActivateFn, Routes, Router } from '@angular/router';
import { inject } from '@angular/core';
import { map } from 'rxjs';
import { AuthService } from '@core/services/auth.service';

const authGuard: CanActivateFn = (_route, state) => {
  const login = inject(Router).createUrlTree(['/login'], { queryParams: { redirect: state.url } });
  const authService = inject(AuthService);
  return authService.checkedUser().pipe(map(() => authService.isAuthenticated || login));
};

const guestGuard: CanActivateFn = () => {
  const home = inject(Router).createUrlTree(['/']);
  const authService = inject(AuthService);
  return authService.checkedUser().pipe(map(() => !authService.isAuthenticated || home));
};
%% else
import { Routes } from '@angular/router';
%% end

export const routes: Routes = [
%% if app.hasAuth
  {
    path: 'login',
    loadComponent: () => import('./features/auth/pages/login/login.component').then((m) => m.LoginComponent),
    canActivate: [guestGuard],
  },
  {
    path: 'forgot-password',
    loadComponent: () => import('./features/auth/pages/forgot-password/forgot-password.component').then((m) => m.ForgotPasswordComponent),
    canActivate: [guestGuard],
  },
  {
    path: 'reset-password',
    loadComponent: () => import('./features/auth/pages/reset-password/reset-password.component').then((m) => m.ResetPasswordComponent),
    canActivate: [guestGuard],
  },
%% end
  {
    path: '',
%% if app.hasDashboard
    loadComponent: () => import('./features/dashboard/dashboard.component').then((m) => m.DashboardComponent),
    %% include guard.inc
%% elif firstEntity
    pathMatch: 'full',
    redirectTo: '<%firstEntity.segment%>',
%% else
    loadComponent: () => import('./shared/components/not-found.component').then((m) => m.NotFoundComponent),
    %% include guard.inc
%% end
  },
%% for entity in entities
  {
    path: '<%entity.segment%>',
    loadComponent: () => import('./features/<%entity.lower%>/<%entity.lower%>-list.component').then((m) => m.<%entity.name%>ListComponent),
    %% include guard.inc
  },
  {
    path: '<%entity.segment%>/new',
    loadComponent: () => import('./features/<%entity.lower%>/<%entity.lower%>-form.component').then((m) => m.<%entity.name%>FormComponent),
    %% include guard.inc
  },
  {
    path: '<%entity.segment%>/:id',
    loadComponent: () => import('./features/<%entity.lower%>/<%entity.lower%>-detail.component').then((m) => m.<%entity.name%>DetailComponent),
    %% include guard.inc
  },
  {
    path: '<%entity.segment%>/:id/edit',
    loadComponent: () => import('./features/<%entity.lower%>/<%entity.lower%>-form.component').then((m) => m.<%entity.name%>FormComponent),
    %% include guard.inc
  },
%% end
%% if app.hasAuth
  {
    path: 'settings',
    loadComponent: () => import('./features/auth/pages/settings/settings.component').then((m) => m.SettingsComponent),
    canActivate: [authGuard],
  },
%% end
  {
    path: '**',
%% if app.hasDashboard
    redirectTo: '',
%% elif firstEntity
    redirectTo: '<%firstEntity.segment%>', // not "", because the router follows only one redirect
%% else
    redirectTo: '',
%% end
  },
];

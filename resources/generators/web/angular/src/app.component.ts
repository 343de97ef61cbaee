%% if app.hasAuth
import { Component, inject } from '@angular/core';
import { Router, RouterOutlet, RouterLink, RouterLinkActive } from '@angular/router';
import { CommonModule } from '@angular/common';
import { pairwise } from 'rxjs';
import { AuthService } from '@core/services/auth.service';
%% else
import { Component } from '@angular/core';
import { RouterOutlet, RouterLink, RouterLinkActive } from '@angular/router';
%% end

%% include shared/ui/navItems.inc

@Component({
  selector: 'app-root',
  standalone: true,
%% if app.hasAuth
  imports: [CommonModule, RouterOutlet, RouterLink, RouterLinkActive],
  // Both layouts share one outlet. With two, the page would be created again whenever the layout changes.
  template: `
    <div class="flex flex-col md:flex-row min-h-screen bg-gray-100">
      @if (!isPublicRoute()) {
        %% include sidebar.inc
      }
      <main class="flex-1 overflow-auto" [class.p-6]="!isPublicRoute()">
        @if ((authService.isChecked$ | async) === false) {
          <p class="p-6 text-center text-gray-500">Loading...</p>
        }
%% else
  imports: [RouterOutlet, RouterLink, RouterLinkActive],
  template: `
    <div class="flex flex-col md:flex-row min-h-screen bg-gray-100">
      %% include sidebar.inc
      <main class="flex-1 p-6 overflow-auto">
%% end
        <router-outlet />
      </main>
    </div>
  `,
})
export class AppComponent {
  readonly appName = '<%app.name|js%>';
  readonly navItems = navItems;
%% if app.hasAuth
  readonly authService = inject(AuthService);
  private readonly router = inject(Router);
  private readonly publicPaths = ['/login', '/forgot-password', '/reset-password'];

  constructor() {
    this.authService.isAuthenticated$.pipe(pairwise()).subscribe(([wasLoggedIn, isLoggedIn]) => {
      // On the first page, the route guard opens the login page.
      if (wasLoggedIn && !isLoggedIn && this.router.navigated) this.router.navigate(['/login'], { queryParams: { redirect: this.router.url } });
    });
  }

  isPublicRoute(): boolean {
    return this.publicPaths.includes(this.router.url.split(/[?#;]/)[0]) || !this.authService.isAuthenticated;
  }

  logout(): void {
    this.authService.logout().subscribe();
  }
%% end
}

import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
%% if app.hasAuth
import { provideHttpClient, withInterceptors } from '@angular/common/http';
%% else
import { provideHttpClient } from '@angular/common/http';
%% end
import { AppComponent } from './app/app.component';
import { routes } from './app/app.routes';
%% if app.hasAuth
import { authInterceptor } from './app/core/interceptors/auth.interceptor';
%% end

bootstrapApplication(AppComponent, {
%% if app.hasAuth
  providers: [provideRouter(routes), provideHttpClient(withInterceptors([authInterceptor]))],
%% else
  providers: [provideRouter(routes), provideHttpClient()],
%% end
}).catch((error) => console.error(error));

// On phones, this may be the only event that fires when the user returns to the browser. The pages listen for "focus".
document.addEventListener('visibilitychange', () => {
  if (!document.hidden) window.dispatchEvent(new Event('focus'));
});

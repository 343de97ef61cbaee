import { Component } from '@angular/core';
import { CommonModule } from '@angular/common';
import { FormBuilder, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { Observable } from 'rxjs';
import { AuthService } from '../../../../core/services/auth.service';

@Component({
  selector: 'app-login',
  standalone: true,
  imports: [CommonModule, ReactiveFormsModule, RouterLink],
  templateUrl: './login.component.html',
})
export class LoginComponent {
%% if app.name
  readonly heading = '<%app.name|js%>';
%% else
  readonly heading = 'Sign in to your account';
%% end
  loginForm: FormGroup;
  redirectUrl: string;
  error$: Observable<string | null>;
  isLoading$: Observable<boolean>;

  constructor(fb: FormBuilder, private authService: AuthService, private router: Router, route: ActivatedRoute) {
    this.loginForm = fb.group({ email: ['', [Validators.required, Validators.email]], password: ['', Validators.required] });
    this.redirectUrl = route.snapshot.queryParams['redirect'] || '/';
    this.error$ = authService.error$;
    this.isLoading$ = authService.isLoading$;
  }

  onSubmit(): void {
    if (this.loginForm.invalid) return;
    this.authService.login(this.loginForm.value).subscribe((success) => {
      if (success) this.router.navigateByUrl(this.redirectUrl);
    });
  }
}

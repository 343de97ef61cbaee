import { Component, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
import { FormsModule } from '@angular/forms';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { AuthService } from '../../../../core/services/auth.service';

@Component({
  selector: 'app-reset-password',
  standalone: true,
  imports: [CommonModule, FormsModule, RouterLink],
  templateUrl: './reset-password.component.html',
})
export class ResetPasswordComponent implements OnInit {
  token = '';
  password = '';
  confirmPassword = '';
  isLoading = false;
  success = false;
  error: string | null = null;

  constructor(private authService: AuthService, private route: ActivatedRoute, private router: Router) {}

  ngOnInit(): void {
    this.token = this.route.snapshot.queryParams['token'] || '';
    if (!this.token) this.error = 'Invalid or missing reset token';
  }

  onSubmit(): void {
    if (!this.token || !this.password) return;
    if (this.password !== this.confirmPassword) this.error = 'Passwords do not match';
    else if (this.password.length < 8) this.error = 'Password must be at least 8 characters';
    else this.reset();
  }

  private reset(): void {
    this.isLoading = true;
    this.error = null;
    this.authService.resetPassword(this.token, this.password).subscribe({
      next: (success) => {
        this.success = success;
        if (success) setTimeout(() => this.router.navigate(['/login']), 2000);
        else this.error = `Failed to reset password. ${this.authService.error}`;
      },
      error: () => (this.error = 'Failed to reset password. Please try again.'),
    }).add(() => (this.isLoading = false));
  }
}

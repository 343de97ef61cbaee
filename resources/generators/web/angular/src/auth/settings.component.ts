import { Component, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
import { FormsModule } from '@angular/forms';
import { AuthService } from '../../../../core/services/auth.service';
import { User } from '../../../../core/models/auth.model';

const blank = { email: '', username: '', password: '', role: 'user' };
%% include shared/ui/roleColors.inc

@Component({
  selector: 'app-settings',
  standalone: true,
  imports: [CommonModule, FormsModule],
  templateUrl: './settings.component.html',
})
export class SettingsComponent implements OnInit {
  readonly roleColors = roleColors;
  users: User[] = [];
  showAddForm = false;
  editingUser: User | null = null;
  formData = { ...blank };
  error: string | null = null;

  constructor(public authService: AuthService) {}

  ngOnInit(): void {
    if (this.authService.user?.role === 'admin') this.loadUsers();
  }

  loadUsers(): void {
    this.authService.getUsers().subscribe((users) => (this.users = users));
  }

  onSubmit(): void {
    this.error = null;
    const edited = this.editingUser;
    (edited ? this.authService.updateUser(edited.id, this.formData) : this.authService.register(this.formData)).subscribe((success) => {
      if (success) {
        this.loadUsers();
        this.cancelEdit();
      } else {
        this.error = `${edited ? 'Failed to update user' : 'Failed to create user'}. ${this.authService.error}`;
      }
    });
  }

  deleteUser(id: number): void {
    if (!confirm('Are you sure you want to delete this user?')) return;
    this.authService.deleteUser(id).subscribe((success) => {
      this.error = success ? null : `Failed to delete user. ${this.authService.error}`;
      if (success) this.loadUsers();
    });
  }

  toggleForm(): void {
    if (this.showAddForm) this.cancelEdit();
    else this.showAddForm = true;
  }

  startEdit(user: User): void {
    this.editingUser = user;
    this.formData = { email: user.email, username: user.username, password: '', role: user.role };
    this.showAddForm = true;
  }

  cancelEdit(): void {
    this.editingUser = null;
    this.showAddForm = false;
    this.resetForm();
  }

  resetForm(): void {
    this.formData = { ...blank };
  }

  logout(): void {
    this.authService.logout().subscribe();
  }
}

import { Component, EventEmitter, Input, Output } from '@angular/core';
import { CommonModule } from '@angular/common';

%% include shared/ui/button.inc

@Component({
  selector: 'app-button',
  standalone: true,
  imports: [CommonModule],
  template: `
    <button [type]="type" [disabled]="disabled || loading" [class]="classes" (click)="onClick.emit($event)">
      <svg *ngIf="loading" class="animate-spin -ml-1 mr-2 h-4 w-4" fill="none" viewBox="0 0 24 24">
        %% include shared/ui/spinner.inc
      </svg>
      <ng-content />
    </button>
  `,
})
export class ButtonComponent {
  @Input() variant: keyof typeof variants = 'primary';
  @Input() size: keyof typeof sizes = 'md';
  @Input() disabled = false;
  @Input() loading = false;
  @Input() type: 'button' | 'submit' | 'reset' = 'button';
  @Input() fullWidth = false;
  @Output() onClick = new EventEmitter<MouseEvent>();

  get classes(): string {
    return [base, variants[this.variant], sizes[this.size], this.fullWidth ? 'w-full' : ''].join(' ');
  }
}

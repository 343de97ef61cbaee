import { Component, Input, forwardRef } from '@angular/core';
import { CommonModule } from '@angular/common';
import { ControlValueAccessor, FormsModule, NG_VALUE_ACCESSOR } from '@angular/forms';

%% include shared/ui/input.inc

@Component({
  selector: 'app-input',
  standalone: true,
  imports: [CommonModule, FormsModule],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => InputComponent), multi: true }],
  template: `
    <label *ngIf="label" [for]="id" class="mb-1 block text-sm font-medium text-gray-700">{{ label }} <span *ngIf="required" class="text-red-500">*</span></label>
    <input
      [id]="id"
      [type]="type"
      [placeholder]="placeholder"
      [required]="required"
      [disabled]="isDisabled"
      [class]="classes"
      [(ngModel)]="value"
      (ngModelChange)="onChange($event)"
      (blur)="onTouched()"
    />
    <p *ngIf="error" class="mt-1 text-sm text-red-600">{{ error }}</p>
    <p *ngIf="hint && !error" class="mt-1 text-sm text-gray-500">{{ hint }}</p>
  `,
})
export class InputComponent implements ControlValueAccessor {
  @Input() type: 'text' | 'email' | 'password' | 'number' | 'tel' | 'url' | 'search' | 'date' = 'text';
  @Input() size: keyof typeof sizes = 'md';
  @Input() label = '';
  @Input() placeholder = '';
  @Input() error = '';
  @Input() hint = '';
  @Input() required = false;

  readonly id = `input-${Math.random().toString(36).slice(2, 11)}`;
  value: string | number = '';
  isDisabled = false;
  onChange = (_value: string | number) => {};
  onTouched = () => {};

  get classes(): string {
    const background = this.isDisabled ? 'bg-gray-100 cursor-not-allowed' : 'bg-white';
    return [base, 'transition-colors duration-200 focus:ring-offset-0', this.error ? borders.invalid : borders.valid, background, sizes[this.size]].join(' ');
  }

  writeValue(value: string | number | null): void {
    this.value = value ?? '';
  }

  registerOnChange(callback: (value: string | number) => void): void {
    this.onChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.onTouched = callback;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled = isDisabled;
  }
}

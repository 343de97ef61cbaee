import { Component, Input } from '@angular/core';
import { CommonModule } from '@angular/common';

@Component({
  selector: 'app-card',
  standalone: true,
  imports: [CommonModule],
  template: `
    <div class="bg-white rounded-lg shadow-md overflow-hidden" [class]="hoverable ? 'transition-shadow hover:shadow-lg cursor-pointer' : ''">
      <div *ngIf="title" class="px-4 py-3 border-b border-gray-200">
        <h3 class="text-lg font-semibold">{{ title }}</h3>
        <p *ngIf="subtitle" class="text-sm text-gray-500">{{ subtitle }}</p>
      </div>
      <div [class]="paddings[padding]"><ng-content /></div>
      <div *ngIf="hasFooter" class="px-4 py-3 bg-gray-50 border-t border-gray-200"><ng-content select="[footer]" /></div>
    </div>
  `,
})
export class CardComponent {
  @Input() title = '';
  @Input() subtitle = '';
  @Input() hoverable = false;
  @Input() padding: 'none' | 'sm' | 'md' | 'lg' = 'md';
  @Input() hasFooter = false;

  readonly paddings = { none: '', sm: 'p-3', md: 'p-4', lg: 'p-6' };
}

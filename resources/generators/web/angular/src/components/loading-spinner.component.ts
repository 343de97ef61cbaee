import { Component, Input } from '@angular/core';

@Component({
  selector: 'app-loading-spinner',
  standalone: true,
  template: `
    <div class="flex justify-center items-center" [class]="paddings[size]">
      <div class="animate-spin rounded-full border-t-2 border-b-2 border-blue-500" [class]="sizes[size]"></div>
    </div>
  `,
})
export class LoadingSpinnerComponent {
  @Input() size: 'sm' | 'md' | 'lg' = 'md';

  readonly paddings = { sm: 'p-2', md: 'p-4', lg: 'p-8' };
  readonly sizes = { sm: 'h-4 w-4', md: 'h-8 w-8', lg: 'h-12 w-12' };
}

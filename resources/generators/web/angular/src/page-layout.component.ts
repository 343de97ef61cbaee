import { Component, Input } from '@angular/core';

@Component({
  selector: 'app-page-layout',
  standalone: true,
  // Without this, browsers would show the title as a tooltip everywhere on the page.
  host: { '[attr.title]': 'null' },
  template: `
    <div class="space-y-6">
      <div class="flex items-center justify-between flex-wrap gap-2">
        <h1 class="text-2xl font-bold text-gray-900">{{ title }}</h1>
        <div class="flex gap-2"><ng-content select="[actions]" /></div>
      </div>
      <div><ng-content /></div>
    </div>
  `,
})
export class PageLayoutComponent {
  @Input({ required: true }) title!: string;
}

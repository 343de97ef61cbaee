import { Component, Input } from '@angular/core';

type MaxWidth = 'sm' | 'md' | 'lg' | 'xl' | '2xl' | 'full';

@Component({
  selector: 'app-page-layout',
  standalone: true,
  templateUrl: './page-layout.component.html',
})
export class PageLayoutComponent {
  @Input() maxWidth: MaxWidth = '2xl';
  @Input() padding = true;

  readonly widths = { sm: 'max-w-screen-sm', md: 'max-w-screen-md', lg: 'max-w-screen-lg', xl: 'max-w-screen-xl', '2xl': 'max-w-screen-2xl', full: 'max-w-full' };
}

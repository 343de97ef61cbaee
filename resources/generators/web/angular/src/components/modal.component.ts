import { Component, EventEmitter, HostListener, Input, OnChanges, OnDestroy, Output } from '@angular/core';
import { CommonModule } from '@angular/common';
import { animate, style, transition, trigger } from '@angular/animations';

@Component({
  selector: 'app-modal',
  standalone: true,
  imports: [CommonModule],
  animations: [
    trigger('fadeIn', [
      transition(':enter', [style({ opacity: 0 }), animate('200ms ease-out', style({ opacity: 1 }))]),
      transition(':leave', [animate('150ms ease-in', style({ opacity: 0 }))]),
    ]),
    trigger('scaleIn', [
      transition(':enter', [style({ opacity: 0, transform: 'scale(0.95)' }), animate('200ms ease-out', style({ opacity: 1, transform: 'scale(1)' }))]),
      transition(':leave', [animate('150ms ease-in', style({ opacity: 0, transform: 'scale(0.95)' }))]),
    ]),
  ],
  template: `
    <div *ngIf="open" @fadeIn class="fixed inset-0 z-50 flex items-center justify-center p-4 bg-black bg-opacity-50" (click)="onBackdrop()">
      <div @scaleIn role="dialog" class="bg-white rounded-lg shadow-xl w-full" [class]="sizes[size]" (click)="$event.stopPropagation()">
        <div *ngIf="title || closeable" class="flex items-center justify-between border-b px-6 py-4">
          <h3 class="text-lg font-semibold">{{ title }}</h3>
          <button *ngIf="closeable" aria-label="Close" class="text-gray-400 hover:text-gray-600" (click)="close()">✕</button>
        </div>
        <div class="px-6 py-4"><ng-content /></div>
        <div *ngIf="hasFooter" class="border-t bg-gray-50 px-6 py-4"><ng-content select="[footer]" /></div>
      </div>
    </div>
  `,
})
export class ModalComponent implements OnChanges, OnDestroy {
  @Input() open = false;
  @Input() title = '';
  @Input() size: 'sm' | 'md' | 'lg' | 'xl' | 'full' = 'md';
  @Input() closeable = true;
  @Input() closeOnBackdrop = true;
  @Input() closeOnEscape = true;
  @Input() hasFooter = false;
  @Output() openChange = new EventEmitter<boolean>();
  @Output() closed = new EventEmitter<void>();

  readonly sizes = { sm: 'max-w-sm', md: 'max-w-md', lg: 'max-w-lg', xl: 'max-w-xl', full: 'max-w-full mx-4' };
  private pageOverflow?: string;

  ngOnChanges(): void {
    if (!this.open) return this.releasePage();
    this.pageOverflow ??= document.body.style.overflow;
    document.body.style.overflow = 'hidden';
  }

  ngOnDestroy(): void {
    this.releasePage();
  }

  @HostListener('document:keydown.escape')
  onEscape(): void {
    if (this.closeOnEscape && this.open) this.close();
  }

  onBackdrop(): void {
    if (this.closeOnBackdrop) this.close();
  }

  close(): void {
    if (!this.closeable) return;
    this.open = false;
    this.releasePage();
    this.openChange.emit(false);
    this.closed.emit();
  }

  private releasePage(): void {
    if (this.pageOverflow !== undefined) document.body.style.overflow = this.pageOverflow;
    this.pageOverflow = undefined;
  }
}

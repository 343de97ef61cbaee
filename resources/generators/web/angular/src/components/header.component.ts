import { Component, EventEmitter, Input, Output } from '@angular/core';
import { CommonModule } from '@angular/common';

@Component({
  selector: 'app-header',
  standalone: true,
  imports: [CommonModule],
  templateUrl: './header.component.html',
})
export class HeaderComponent {
  @Input() title?: string;
  @Input() showBackButton = false;
  @Output() back = new EventEmitter<void>();

  onBack(): void {
    this.back.emit();
  }
}

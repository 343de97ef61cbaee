import { Component, EventEmitter, Input, Output } from '@angular/core';
import { CommonModule } from '@angular/common';
import { LoadingSpinnerComponent } from './loading-spinner.component';

%% include shared/ui/column.inc

type T = any;

%% include shared/ui/cell.inc

@Component({
  selector: 'app-table',
  standalone: true,
  imports: [CommonModule, LoadingSpinnerComponent],
  template: `
    <app-loading-spinner *ngIf="loading" size="md" />
    <p *ngIf="!loading && !data.length" class="py-8 text-center text-gray-500">{{ emptyMessage }}</p>
    <div *ngIf="!loading && data.length" class="overflow-x-auto">
      <table class="min-w-full text-left text-sm">
        <thead class="bg-gray-50">
          <tr>
            <th *ngFor="let column of columns" class="px-4 py-3 text-xs font-medium uppercase tracking-wider text-gray-500">{{ column.label }}</th>
          </tr>
        </thead>
        <tbody class="divide-y">
          <tr
            *ngFor="let row of data; odd as isOdd"
            [ngClass]="{ 'hover:bg-gray-50 cursor-pointer': hoverable, 'bg-gray-50': striped && isOdd }"
            (click)="rowClick.emit(row)"
          >
            <td *ngFor="let column of columns" class="px-4 py-3">{{ cellText(row, column) }}</td>
          </tr>
        </tbody>
      </table>
    </div>
  `,
})
export class TableComponent {
  @Input() data: T[] = [];
  @Input() columns: TableColumn<T>[] = [];
  @Input() loading = false;
  @Input() emptyMessage = 'No data available';
  @Input() striped = false;
  @Input() hoverable = true;
  @Output() rowClick = new EventEmitter<T>();

  readonly cellText = cellText;
}

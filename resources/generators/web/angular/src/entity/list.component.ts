import { Component, signal, inject, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
%% include layout-imports.inc
import { leaveList, returnToList, showNotice } from '@shared/components/lists';
import { RecordNamesService, failureOf } from '@core/services/record-names.service';
import { <%entity.name%>Service } from '@core/services/<%entity.module%>.service';
import type { Page } from '@core/services/pages';
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';

@Component({
  standalone: true,
  host: { '(window:focus)': 'loadItems()' },
  imports: [CommonModule, RouterLink, PageLayoutComponent, LoadingSpinnerComponent],
  template: `
    <app-page-layout [title]="title">
      <button actions (click)="handleAdd()" class="px-4 py-2 rounded-lg bg-blue-600 text-white hover:bg-blue-700">Add New</button>
      %% include states.inc
      } @else if (!page().total) {
        <p class="py-8 text-center text-gray-500">No {{ title | lowercase }} found</p>
      } @else {
        <div class="overflow-x-auto rounded-lg bg-white shadow">
          <table class="records with-buttons">
            %% include shared/ui/tableHead.inc
            <tbody>
              @for (item of page().records; track item.id) {
                <tr>
%% for field in entity.fields
%% if field.isColumn
                  <td data-label="<%field.label%>"><div>{{ <%field.cell%> }}</div></td>
%% end
%% end
                  <td>
                    <button (click)="handleView(item.id!)" class="text-blue-600 hover:underline">View</button>
                    <button (click)="handleEdit(item.id!)" class="text-green-600 hover:underline">Edit</button>
                    <button (click)="handleDelete(item.id!)" class="text-red-600 hover:underline">Delete</button>
                  </td>
                </tr>
              }
            </tbody>
          </table>
        </div>
        @if (page().count > 1) {
          <nav class="pages">
            @if (page().number > 1) {
              <a [routerLink]="[]" [queryParams]="{ page: page().number - 1 }" rel="prev" (click)="leave()">Previous</a>
            }
            <span>{{ page().range }}</span>
            @if (page().number < page().count) {
              <a [routerLink]="[]" [queryParams]="{ page: page().number + 1 }" rel="next" (click)="leave()">Next</a>
            }
          </nav>
        }
      }
    </app-page-layout>
  `,
})
export class <%entity.name%>ListComponent implements OnInit {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  readonly names = inject(RecordNamesService);
  private readonly service = inject(<%entity.name%>Service);

  readonly title = '<%entity.plural|js%>';
  loading = signal(true);
  error = signal('');
  page = signal<Page<Item>>({ records: [], number: 0, count: 0, total: 0, range: '' });

  ngOnInit(): void {
    this.route.queryParams.subscribe(() => this.loadItems());
  }

  handleAdd(): void {
    this.open('new');
  }

  handleView(id: number): void {
    this.open(id);
  }

  handleEdit(id: number): void {
    this.open(id, 'edit');
  }

  handleDelete(id: number): void {
    if (!confirm('Are you sure you want to delete this <%entity.words%>?')) return;
    this.service.delete(id).subscribe({
      next: () => {
        showNotice('<%entity.label%> deleted successfully');
        this.loadItems();
      },
      error: async (error) => alert(await this.names.explain('Failed to delete', error)),
    });
  }

  leave(): void {
    leaveList('<%entity.page%>');
  }

  private open(...page: (string | number)[]): void {
    this.leave();
    this.router.navigate(['<%entity.page%>', ...page]);
  }

  /** Also called when the user returns to the page, because the data may have changed in the meantime. */
  loadItems(): void {
    const query = this.route.snapshot.queryParams;
    this.service.getPage(Number(query['page']) || 1).subscribe({
      next: (page) => {
        if (query !== this.route.snapshot.queryParams) return; // another page has been opened
        if (page.number !== this.page().number) setTimeout(() => returnToList('<%entity.page%>'));
        this.page.set(page);
        this.error.set('');
        this.loading.set(false);
      },
      error: (error) => {
        this.error.set(failureOf('Error loading data', error));
        this.loading.set(false);
      },
    });
  }
}

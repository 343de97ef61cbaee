import { Component, computed, signal, inject, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
%% include layout-imports.inc
%% for entity in entitiesButUser
import { <%entity.name%>Service } from '@core/services/<%entity.module%>.service';
%% end
import type { Page } from '@core/services/pages';
%% if firstButUser
import { RecordNamesService, failureOf } from '@core/services/record-names.service';
import type { <%firstButUser.name%> as Item } from '@shared/types/<%firstButUser.lower%>.interface';
%% end

@Component({
  selector: 'app-dashboard',
  standalone: true,
  host: { '(window:focus)': 'loadData()' },
  imports: [CommonModule, PageLayoutComponent, LoadingSpinnerComponent],
  template: `
    <app-page-layout title="Dashboard">
      %% include states.inc
      } @else {
        <div class="grid grid-cols-1 md:grid-cols-3 gap-4">
          @for (list of lists; track list) {
            <div class="rounded-lg bg-white p-6 shadow">
              <p class="text-sm text-gray-500 [overflow-wrap:anywhere]">Total {{ list.plural }}</p>
              <p class="text-3xl font-bold">{{ list.page()?.total ?? 0 }}</p>
            </div>
          }
        </div>
        <div class="mt-6 overflow-x-auto rounded-lg bg-white p-6 shadow">
%% if firstButUser
          <h2 class="mb-4 text-lg font-semibold">Recent {{ lists[0].plural }}</h2>
          <table class="records">
            <thead>
              <tr>
%% for field in firstButUser.firstFields
                <th><%field.label%></th>
%% end
              </tr>
            </thead>
            <tbody>
              @for (item of recent(); track item.id) {
                <tr>
%% for field in firstButUser.firstFields
                  <td data-label="<%field.label%>"><div>{{ <%field.cell%> }}</div></td>
%% end
                </tr>
              }
            </tbody>
          </table>
%% else
          <h2 class="text-lg font-semibold">Recent Items</h2>
%% end
        </div>
      }
    </app-page-layout>
  `,
})
export class DashboardComponent implements OnInit {
%% for entity in entitiesButUser
  private readonly <%entity.lower%>Service = inject(<%entity.name%>Service);
%% end

%% if firstButUser
  readonly names = inject(RecordNamesService);
%% end

  loading = signal(true);
  error = signal('');
%% for entity in entitiesButUser
  <%entity.lower%>Page = signal<Page<object> | null>(null);
%% end

  readonly lists: { plural: string; page: () => Page<object> | null }[] = [
%% for entity in entitiesButUser
    { plural: '<%entity.plural|js%>', page: this.<%entity.lower%>Page },
%% end
  ];
%% if firstButUser
  readonly recent = computed(() => (this.<%firstButUser.lower%>Page()?.records ?? []) as Item[]);
%% end

  ngOnInit(): void {
    this.loadData();
  }

  /** Also called when the user returns to the page, because the data may have changed in the meantime. */
  loadData(): void {
    this.loading.set(true);
    this.error.set('');
%% for entity in entitiesButUser
    this.<%entity.lower%>Service.getPage(1, 5).subscribe({ next: (page) => this.<%entity.lower%>Page.set(page), error: (error) => this.error.set(failureOf('Error loading data', error)) });
%% end
    this.loading.set(false);
  }
}

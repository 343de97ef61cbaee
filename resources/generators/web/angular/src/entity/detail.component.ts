import { Component, signal, inject, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
import { ActivatedRoute, Router } from '@angular/router';
import { EMPTY, catchError, switchMap, tap } from 'rxjs';
%% include layout-imports.inc
import { pathToList, showNotice } from '@shared/components/lists';
import { RecordNamesService, failureOf } from '@core/services/record-names.service';
import { <%entity.name%>Service } from '@core/services/<%entity.module%>.service';
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';

@Component({
  standalone: true,
  host: { '(window:focus)': 'refresh()' },
  imports: [CommonModule, PageLayoutComponent, LoadingSpinnerComponent],
  template: `
    <app-page-layout title="<%entity.label%> Details">
      <button actions (click)="handleBack()" class="px-4 py-2 rounded-lg bg-gray-200 text-gray-800 hover:bg-gray-300">Back</button>
      <button actions (click)="handleEdit()" class="px-4 py-2 rounded-lg bg-blue-600 text-white hover:bg-blue-700">Edit</button>
      <button actions (click)="handleDelete()" class="px-4 py-2 rounded-lg bg-red-600 text-white hover:bg-red-700">Delete</button>
      %% include states.inc
      } @else {
        @if (item(); as item) {
          <div class="space-y-3 break-words rounded-lg bg-white p-6 shadow">
%% for field in entity.fields
            <p class="whitespace-pre-line"><span class="font-semibold text-gray-700"><%field.label%>:</span> {{ <%field.detail%> }}</p>
%% end
          </div>
        } @else {
          <p class="py-8 text-center text-gray-500">Not found</p>
        }
      }
    </app-page-layout>
  `,
})
export class <%entity.name%>DetailComponent implements OnInit {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  readonly names = inject(RecordNamesService);
  private readonly service = inject(<%entity.name%>Service);

  loading = signal(true);
  error = signal('');
  item = signal<Item | null>(null);

  private get id(): number {
    return +this.route.snapshot.params['id'];
  }

  ngOnInit(): void {
    %% include follow-id.inc
  }

  private load() {
    this.loading.set(true);
    this.error.set('');
    return this.service.getDetails(this.id).pipe(
      tap({ next: (item) => this.item.set(item), error: (error) => this.error.set(failureOf('Error loading data', error)), finalize: () => this.loading.set(false) }),
      catchError(() => EMPTY),
    );
  }

  /** Called when the user returns to the page, because the record may have changed in the meantime. */
  refresh(): void {
    this.service.getDetails(this.id).subscribe({ next: (item) => this.item.set(item), error: (error) => console.error(error) });
  }

  handleBack(): void {
    this.router.navigateByUrl(pathToList('<%entity.page%>'));
  }

  handleEdit(): void {
    this.router.navigate(['<%entity.page%>', this.id, 'edit']);
  }

  handleDelete(): void {
    if (!confirm('Are you sure you want to delete this <%entity.words%>?')) return;
    this.service.delete(this.id).subscribe({
      next: () => {
        showNotice('<%entity.label%> deleted successfully');
        this.handleBack();
      },
      error: async (error) => alert(await this.names.explain('Failed to delete', error)),
    });
  }
}

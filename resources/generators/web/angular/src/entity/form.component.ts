import { Component, signal, inject, OnInit } from '@angular/core';
import { CommonModule } from '@angular/common';
import { ReactiveFormsModule, FormBuilder, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { EMPTY, catchError, switchMap, tap } from 'rxjs';
%% if entity.userLinks
import { AuthService } from '@core/services/auth.service';
%% end
%% include layout-imports.inc
import { pathToList, showFirstMessage, showNotice } from '@shared/components/lists';
import { forgetForm, restoreForm } from '@shared/components/unsaved-form';
%% if entity.references
import { RecordNamesService, failureOf, idsInAddress, idsOf } from '@core/services/record-names.service';
import { ReferenceInputComponent } from '@shared/components/reference-input.component';
%% else
import { RecordNamesService, failureOf } from '@core/services/record-names.service';
%% end
import { <%entity.name%>Service } from '@core/services/<%entity.module%>.service';
%% if entity.formFunctions
import { <%entity.formFunctions%> } from '@core/services/api.config';
%% end
import type { <%entity.name%> as Item } from '@shared/types/<%entity.lower%>.interface';

interface Inputs {
%% for field in entity.formFields
  <%field.inputName%>: <%field.inputType%>;
%% end
}

%% include shared/forms/record.inc

@Component({
  standalone: true,
%% if entity.ownLists
  host: { '(window:focus)': 'reload()' },
%% end
%% if entity.references
  imports: [CommonModule, ReactiveFormsModule, PageLayoutComponent, LoadingSpinnerComponent, ReferenceInputComponent],
%% else
  imports: [CommonModule, ReactiveFormsModule, PageLayoutComponent, LoadingSpinnerComponent],
%% end
  template: `
    <app-page-layout [title]="isEditMode() ? 'Edit <%entity.label%>' : 'Create <%entity.label%>'">
      %% include states.inc
      } @else {
        <form ngNativeValidate [formGroup]="form" (ngSubmit)="onSubmit()" class="max-w-2xl space-y-4 rounded-lg bg-white p-6 shadow">
%% for field in entity.formFields
%% if field.isFormer
          <div [hidden]="!isAnyFilled(original?.<%field.name%>, form.value.<%field.inputName%>)">
%% else
          <div>
%% end
%% if field.isBoolean
            <label class="flex items-center gap-2 font-medium text-gray-700">
              <input
                %% include shared/forms/input.inc
                formControlName="<%field.inputName%>"
              />
              <%field.label%>
            </label>
            @if (showsError('<%field.inputName%>')) {
              <p role="alert" class="mt-1 text-sm text-red-600">Invalid value</p>
            }
%% else
            %% include shared/forms/label.inc
%% if field.target
%% if field.isReadOnly
            <app-reference-input inputId="field-<%field.name%>" entity="<%field.target%>" [isList]="true" [isReadOnly]="true" page="<%field.targetPage%>" [owner]="isEditMode() ? '<%field.ownerField%>=' + id : ''" formControlName="<%field.inputName%>" />
%% else
            <app-reference-input inputId="field-<%field.name%>" entity="<%field.target%>" [isList]="<%field.isList%>" page="<%field.targetPage%>" formControlName="<%field.inputName%>" />
%% end
%% else
            <<%field.element%>
              %% include shared/forms/input.inc
              formControlName="<%field.inputName%>"
              placeholder="Enter <%field.words%>"
%% if field.isLongText
            ></textarea>
%% else
            />
%% end
%% end
            @if (showsError('<%field.inputName%>')) {
              <p role="alert" class="mt-1 text-sm text-red-600"><%field.label%> is {{ form.controls['<%field.inputName%>'].hasError('email') ? 'invalid' : 'required' }}</p>
            }
%% end
          </div>
%% end
          <div class="flex justify-end gap-2 pt-2">
            <button type="button" (click)="handleCancel()" class="px-4 py-2 rounded-lg bg-gray-200 text-gray-800 hover:bg-gray-300">Cancel</button>
            <button type="submit" [disabled]="submitting()" class="px-4 py-2 rounded-lg bg-blue-600 text-white hover:bg-blue-700 disabled:opacity-50">
              {{ submitting() ? 'Saving...' : isEditMode() ? 'Update' : 'Create' }}
            </button>
          </div>
        </form>
      }
    </app-page-layout>
  `,
})
export class <%entity.name%>FormComponent implements OnInit {
  private readonly fb = inject(FormBuilder);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly names = inject(RecordNamesService);
  private readonly service = inject(<%entity.name%>Service);
%% if entity.userLinks
  private readonly authService = inject(AuthService);
%% end
%% if entity.hasFormerFields
  protected readonly isAnyFilled = isAnyFilled;
  protected original?: Item;
%% else
  private original?: Item;
%% end

  loading = signal(false);
  error = signal('');
  submitting = signal(false);
  isEditMode = signal(false);

  form: FormGroup = this.fb.group({
%% for field in entity.formFields
    <%field.inputName%>: [<%field.formControl%>],
%% end
  });

  get id(): number | null {
    const id = this.route.snapshot.paramMap.get('id');
    return id === null ? null : Number(id);
  }

  ngOnInit(): void {
    %% include load-names.inc
    if (this.id === null) return this.fill(toInputs(newRecord()));
    this.isEditMode.set(true);
    %% include follow-id.inc
  }

  private fill(inputs: Inputs): void {
    this.form.reset(inputs);
    this.form.patchValue(restoreForm(() => ({ ...this.form.value<%entity.blankPasswords%> })));
  }

  private load() {
    this.loading.set(true);
    this.error.set('');
    return this.service.getById(this.id!).pipe(
      tap({
        next: (item) => {
          this.original = item;
          this.fill(toInputs(item));
        },
        error: (error) => {
          this.error.set(failureOf('Error loading data', error)); // hides the form, because saving it would clear the record
          alert('Failed to load data');
        },
        finalize: () => this.loading.set(false),
      }),
      catchError(() => EMPTY),
    );
  }

%% if entity.ownLists
  /** Updates the lists of related records, which can be added in another tab. */
  reload(): void {
    if (!this.original) return;
    this.service.getById(this.original.id!).subscribe((item) => {
%% for field in entity.ownLists
      this.original!.<%field.name%> = item.<%field.name%>;
      this.form.controls['<%field.inputName%>'].setValue(idsOf(item.<%field.name%>));
%% end
    });
  }

%% end
  showsError(name: string): boolean {
    const control = this.form.controls[name];
    return control.invalid && control.touched;
  }

  onSubmit(): void {
    if (this.form.invalid) {
      this.form.markAllAsTouched();
      setTimeout(showFirstMessage);
      return;
    }
    this.submitting.set(true);
    const payload = toRecord(this.form.value, this.original);
%% for field in entity.userLinks
%% if field.isText
    if (!this.original) Object.assign(payload, { <%field.name%>: this.authService.user?.id.toString() });
%% else
    if (!this.original) Object.assign(payload, { <%field.name%>: this.authService.user?.id });
%% end
%% end
    (this.original?.id ? this.service.update(this.original.id, payload, this.original) : this.service.create(payload)).subscribe({
      next: () => {
        showNotice(this.id === null ? '<%entity.label%> created successfully' : '<%entity.label%> updated successfully');
        this.leave(this.id === null ? '<%entity.page%>' : pathToList('<%entity.page%>')); // a new record is on the first page
      },
      error: async (error) => {
        alert(await this.names.explain(this.isEditMode() ? 'Failed to update' : 'Failed to create', error));
        this.submitting.set(false);
      },
    });
  }

  handleCancel(): void {
    this.leave(pathToList('<%entity.page%>'));
  }

  private leave(path: string): void {
    forgetForm();
    this.router.navigateByUrl(path);
  }
}

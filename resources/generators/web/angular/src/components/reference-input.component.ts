import { Component, Input, computed, forwardRef, inject, signal } from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { RecordNamesService, choicesOf } from '@core/services/record-names.service';

/** Lets people choose records by name. */
@Component({
  selector: 'app-reference-input',
  standalone: true,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ReferenceInputComponent), multi: true }],
  host: { class: 'block space-y-1', '(focusout)': 'onTouched()', '(window:focus)': 'reload()' },
  template: `
    @if (!isReadOnly && (names.of(entity)?.size ?? 0) > 20) {
      <input
        #search
        type="search"
        aria-label="Search"
        placeholder="Search"
        [class]="box"
        (input)="text.set(search.value)"
        (keydown.enter)="$event.preventDefault()"
      />
    }
    @if (page && !chosen().length && (isReadOnly || names.of(entity)?.size === 0)) {
      <!-- Open a new tab, so that the text in this form isn't lost. -->
      <p [id]="inputId">
        None yet.
        @if (isReadOnly && !owner) {
          They can be added once this is saved.
        } @else {
          <a [href]="newPage" target="_blank" class="text-blue-600 hover:underline">Add the first one</a>
        }
      </p>
    } @else if (isList) {
      <div [id]="inputId" class="max-h-48 overflow-y-auto" [class]="box">
        @for (choice of choices(); track choice[0]) {
          <label class="flex items-center gap-2 py-1 [overflow-wrap:anywhere]">
            <input #check type="checkbox" [disabled]="isReadOnly" [checked]="chosen().includes(choice[0])" (change)="toggle(choice[0], check.checked)" />
            {{ choice[1] }}
          </label>
        }
      </div>
    } @else {
      <select #select [id]="inputId" [class]="box" (change)="choose(select.value ? [+select.value] : [])">
        <option value="" [selected]="!chosen().length">{{ text() ? choices().length + ' found' : 'Choose' }}</option>
        @for (choice of choices(); track choice[0]) {
          <option [value]="choice[0]" [selected]="chosen().includes(choice[0])">{{ choice[1] }}</option>
        }
      </select>
    }
    @if (owner && chosen().length) {
      <a [href]="newPage" target="_blank" class="text-blue-600 hover:underline">Add another one</a>
    }
  `,
})
export class ReferenceInputComponent implements ControlValueAccessor {
  @Input({ required: true }) inputId!: string;
  @Input({ required: true }) entity!: string;
  @Input() isList = false;
  /** The path of the page that lists these records. */
  @Input() page = '';
  /** Shows the selected records without letting people change them, because the reference is stored in the other records. */
  @Input() isReadOnly = false;
  /** The query string for creating a related record, such as "repair=5". Empty until this record has been saved. */
  @Input() owner = '';

  readonly names = inject(RecordNamesService);
  readonly text = signal('');
  /** The ids of the selected records. Unless `isList` is true, there's at most one. */
  readonly chosen = signal<number[]>([]);
  readonly choices = computed(() =>
    choicesOf(this.names.of(this.entity), this.text(), this.chosen()).filter(([id]) => !this.isReadOnly || this.chosen().includes(id)),
  );
  readonly box = 'w-full rounded-lg border border-gray-300 bg-white px-3 py-2 focus:outline-none focus:ring-2 focus:ring-blue-500';

  get newPage(): string {
    return this.owner ? `${this.page}/new?${this.owner}` : `${this.page}/new`;
  }

  onChange = (_ids: number[]) => {};
  onTouched = () => {};

  /** Reloads the names, because a record may have been added in another tab. */
  reload(): void {
    if (this.isReadOnly || !this.names.of(this.entity)?.size) this.names.load(this.entity);
  }

  choose(ids: number[]): void {
    this.chosen.set(ids);
    this.onChange(ids);
  }

  toggle(id: number, isChosen: boolean): void {
    this.choose(isChosen ? [...this.chosen(), id] : this.chosen().filter((other) => other !== id));
  }

  writeValue(ids: number[] | null): void {
    this.chosen.set(ids ?? []);
  }

  registerOnChange(callback: (ids: number[]) => void): void {
    this.onChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.onTouched = callback;
  }
}

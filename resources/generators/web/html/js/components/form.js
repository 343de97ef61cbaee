import { choicesOf, idsOf, loadNames } from '../api/names.js';
import { escapeHtml } from '../utils/formatters.js';

const INPUT = 'w-full rounded-lg border border-gray-300 bg-white px-3 py-2 focus:ring-2 focus:ring-primary-500';
const SEARCH = `<input type="search" aria-label="Search" placeholder="Search" class="${INPUT} mb-1">`;

// Longer lists can be searched.
const SHORT_LIST = 20;

const controlsOf = (form) => Array.from(form.querySelectorAll('[name]'));

function controlHtml({ name, label, type = 'text', required, placeholder, value, options, entity, page, readOnly, owner }) {
  const common = `id="field-${escapeHtml(name)}" name="${escapeHtml(name)}" class="${INPUT}" ${required ? 'required' : ''} ${readOnly ? 'disabled' : ''}`;
  if (type === 'select' && options) {
    const option = (entry) => `<option value="${escapeHtml(entry.value)}" ${entry.value === value ? 'selected' : ''}>${escapeHtml(entry.label)}</option>`;
    return `<select ${common}><option value="">Select ${escapeHtml(label)}</option>${options.map(option).join('')}</select>`;
  }
  if (type === 'textarea') return `<textarea ${common} rows="4" placeholder="${escapeHtml(placeholder)}">${escapeHtml(value)}</textarea>`;
  // Open a new tab, so that the text in this form isn't lost.
  const link = `<a href="#${escapeHtml(page)}/new${owner ? `?${escapeHtml(owner)}` : ''}" target="_blank" class="text-primary-600 hover:underline">Add one</a>`;
  const noneYet = `<p hidden><span>None yet.</span> ${readOnly && !owner ? 'They can be added once this is saved.' : link}</p>`;
  if (type === 'reference') return `${SEARCH}<select ${common} data-entity="${escapeHtml(entity)}"></select>${noneYet}`;
  if (type === 'references') return `${SEARCH}<fieldset ${common} data-entity="${escapeHtml(entity)}" style="max-height: 12rem; overflow-y: auto"></fieldset>${noneYet}`;
  const limits = { number: 'step="any"', date: 'min="0100-01-01"' }[type] || '';
  return `<input ${common} type="${escapeHtml(type)}" ${limits} placeholder="${escapeHtml(placeholder)}" value="${escapeHtml(value)}">`;
}

/**
 * With the type 'reference' or 'references', people choose records of an `entity`, which are listed at `page`. `showChoices` fills in the
 * choices. If the field is `readOnly`, it only shows the related records. `owner` is the query string for creating one of them, such as "repair=5".
 */
export function createFormField(options) {
  const [name, label] = [options.name, options.label].map(escapeHtml);
  const field =
    options.type === 'checkbox'
      ? `<label class="flex items-center gap-2 text-sm font-medium text-gray-700">
           <input type="checkbox" name="${name}" class="h-4 w-4 focus:ring-primary-500" ${options.value ? 'checked' : ''}> ${label}
         </label>`
      : `<label for="field-${name}" class="mb-1 block text-sm font-medium text-gray-700">
           ${label} ${options.required ? '<span class="text-red-500">*</span>' : ''}
         </label>
         ${controlHtml(options)}`;
  return `<div class="mb-4">${field}<p data-error="${name}" class="mt-1 text-sm text-red-600 hidden"></p></div>`;
}

function valueOf(control) {
  if (control.type === 'checkbox') return control.checked;
  if (control.type === 'fieldset') return Array.from(control.querySelectorAll(':checked'), ({ value }) => Number(value));
  if (!control.value.trim()) return null;
  return control.type === 'number' || control.dataset.entity ? Number(control.value) : control.value;
}

/** Returns the form's values. Empty inputs become null, and read-only fields are left out. */
export function serializeForm(form) {
  const data = {};
  for (const control of controlsOf(form).filter(({ disabled }) => !disabled)) data[control.name] = valueOf(control);
  return data;
}

/** Fills in the records that people can choose, and selects those of `record`. `read` reloads the record. */
export function showChoices(form, record, read) {
  for (const control of form.querySelectorAll('[data-entity]')) {
    const search = control.previousElementSibling;
    const isRequired = control.required;
    const show = (chosen) => {
      const choices = choicesOf(control.dataset.entity, search.value, chosen).filter(([id]) => !control.disabled || chosen.includes(id));
      const option = ([id, name]) => `<option value="${id}" ${chosen.includes(id) ? 'selected' : ''}>${escapeHtml(name)}</option>`;
      const box = ([id, name]) => `
        <label class="flex items-center gap-2 py-1 [overflow-wrap:anywhere]"><input type="checkbox" value="${id}" ${chosen.includes(id) ? 'checked' : ''}> ${escapeHtml(name)}</label>`;
      if (control.type === 'fieldset') control.innerHTML = choices.map(box).join('');
      else control.innerHTML = `<option value="">${search.value ? `${choices.length} found` : 'Choose'}</option>${choices.map(option).join('')}`;
      if (search.value) return;
      search.hidden = choices.length <= SHORT_LIST;
      control.hidden = !choices.length;
      control.required = isRequired && !control.hidden; // browsers can't require a hidden field
      control.nextElementSibling.hidden = !control.hidden && !control.disabled;
      control.nextElementSibling.firstElementChild.hidden = !control.hidden;
    };
    const mayChange = () => (control.disabled ? Boolean(read) : control.hidden);
    // A record may have been added in another tab.
    const reload = async () => {
      if (control.isConnected) await loadNames([control.dataset.entity]);
      if (control.isConnected) show(control.disabled ? idsOf((await read())[control.name]) : []);
      if (!mayChange() || !control.isConnected) window.removeEventListener('focus', reload);
    };
    show(idsOf(record[control.name]));
    if (mayChange()) window.addEventListener('focus', reload);
    search.addEventListener('input', () => show(idsOf(valueOf(control))));
    search.addEventListener('keydown', (event) => event.key === 'Enter' && event.preventDefault()); // Enter would submit the form
  }
}

/** A time in UTC can be on another day in the user's time zone. */
const dayOf = (date) => (date.endsWith('Z') ? new Date(date).toLocaleString('sv') : date).slice(0, 10); // Swedish dates also start with the year

export function setFormValues(form, data) {
  for (const control of controlsOf(form).filter(({ name }) => name in data)) {
    const value = data[control.name];
    if (control.type === 'checkbox') control.checked = Boolean(value);
    else if (value === null || value === undefined) control.value = '';
    else if (control.type === 'date') control.value = dayOf(String(value));
    else if (control.type === 'fieldset') for (const box of control.querySelectorAll('input')) box.checked = idsOf(value).includes(Number(box.value));
    else control.value = Array.isArray(value) ? value.join(', ') : value;
  }
}

/** Returns only the changed fields, because someone else may have changed the others. */
export function onlyChanged(data, shown) {
  const changed = Object.assign({}, data);
  for (const name of Object.keys(data)) {
    if (JSON.stringify(data[name]) === JSON.stringify(shown[name])) delete changed[name];
  }
  return changed;
}

export function showFieldError(form, fieldName, message) {
  const paragraph = form.querySelector(`[data-error="${fieldName}"]`);
  if (!paragraph) return;
  paragraph.textContent = message;
  paragraph.classList.remove('hidden');
  form.querySelector(`[name="${fieldName}"]`).classList.add('border-red-500');
}

/** Scrolls to the first error message. */
export const showFirstError = (form) => form.querySelector('[data-error]:not(.hidden)').scrollIntoView({ block: 'center' });

export function clearFieldErrors(form) {
  for (const paragraph of form.querySelectorAll('[data-error]')) {
    paragraph.textContent = '';
    paragraph.classList.add('hidden');
  }
  for (const control of controlsOf(form)) control.classList.remove('border-red-500');
}

export function setButtonLoading(button, loading) {
  button.disabled = loading;
  button.classList.toggle('btn-loading', loading);
  button.classList.toggle('opacity-75', loading);
  if (loading) button.dataset.originalText = button.textContent;
  else if (button.dataset.originalText) button.textContent = button.dataset.originalText;
}

import { setPageTitle, showPageLoading, errorBox, pathToList } from '../components/layout.js';
import { createFormField, serializeForm, setFormValues, showChoices, onlyChanged, showFieldError, showFirstError, clearFieldErrors, setButtonLoading } from '../components/form.js';
import { required, email, maxLength, validate } from '../utils/validation.js';
import { escapeHtml } from '../utils/formatters.js';
%% if entity.hasFormerFields
import { isAnyFilled } from '../config/api.js';
%% end
import { forgetForm, restoreForm } from '../utils/unsavedForm.js';
%% if entity.isOnBoard
import { COLUMNS, columnOf } from './board.js';
%% end
%% include imports.inc
%% include back.inc

const fields = [
%% for field in entity.fields
%% if field.target
  { name: '<%field.name%>', label: '<%field.label%>', type: '<%field.type%>', entity: '<%field.target%>', page: '<%field.targetPage%>', required: <%field.isRequired%>, readOnly: <%field.isReadOnly%>, ownerField: '<%field.ownerField%>' },
%% elif field.isBoardColumn
  { name: '<%field.name%>', label: '<%field.label%>', type: 'select', options: COLUMNS.map(({ id, title }) => ({ value: id, label: title })), required: <%field.isRequired%> },
%% elif field.isLongText
  { name: '<%field.name%>', label: '<%field.label%>', type: 'textarea', required: <%field.isRequired%> },
%% else
  { name: '<%field.name%>', label: '<%field.label%>', type: '<%field.type%>', required: <%field.isRequired%> },
%% end
%% end
];

const rules = {
%% for field in entity.fields
%% if field.maxLength
  <%field.name%>: [<%field.beforeLength%>maxLength(<%field.maxLength%>)],
%% elif field.rules
  <%field.name%>: [<%field.rules%>],
%% end
%% end
};

/** Returns the references for a new record. "#/part/new?repair=5" creates a part for repair 5. */
const recordInAddress = () =>
  Object.fromEntries(Array.from(new URLSearchParams(window.location.hash.split('?')[1]), ([name, id]) => [name, Number(id)]));

/** Without an id, the form creates a new record. */
export async function render<%entity.name%>Form(id) {
  const title = id ? 'Edit <%entity.label%>' : 'Create <%entity.label%>';
  setPageTitle(title);
  const page = showPageLoading();
  let initialData;
  try {
    [initialData] = await Promise.all([id ? <%entity.lower%>Api.getById(id) : null, loadNames(Object.values(REFERENCES))]);
  } catch (error) {
    page.innerHTML = errorBox(`Error loading <%entity.words%>: ${error.message}`);
    return;
  }
%% if entity.isOnBoard
  if (initialData) initialData.status = columnOf(initialData);
%% end
  page.innerHTML = `
    <div class="max-w-2xl">
      ${backLink()}
      <div class="rounded-lg bg-white p-6 shadow">
        <h1 class="mb-6 text-xl font-semibold">${title}</h1>
        <form id="<%entity.lower%>-form">
          ${fields.map((field) => createFormField(Object.assign({ owner: id && field.ownerField && `${field.ownerField}=${id}` }, field))).join('')}
          <div class="flex justify-end gap-2 pt-2">
            <a id="cancel-btn" href="#${pathToList('<%entity.page%>')}" class="rounded-lg bg-gray-100 px-4 py-2 hover:bg-gray-200">Cancel</a>
            <button id="submit-btn" type="submit" class="rounded-lg bg-primary-600 px-4 py-2 text-white hover:bg-primary-700">${id ? 'Update' : 'Create'} <%entity.label%></button>
          </div>
        </form>
      </div>
    </div>`;

  const form = page.querySelector('form');
  showChoices(form, initialData || recordInAddress(), id && (() => <%entity.lower%>Api.getById(id)));
  if (initialData) setFormValues(form, initialData);
  const shown = serializeForm(form);
  setFormValues(form, restoreForm(() => ({ ...serializeForm(form)<%entity.blankPasswords%> })));
%% for field in entity.fields
%% if field.isFormer
  form.querySelector('[data-error="<%field.name%>"]').parentElement.hidden = !isAnyFilled(initialData && initialData.<%field.name%>, serializeForm(form).<%field.name%>);
%% end
%% end
  const save = (data) => (id ? <%entity.lower%>Api.update(id, onlyChanged(data, shown), shown) : <%entity.lower%>Api.create(data));
  form.querySelector('#cancel-btn').addEventListener('click', forgetForm);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    // A new record is on the first page of the list.
    if (id) handleSubmit(form, save, '<%entity.label%> updated successfully', pathToList('<%entity.page%>'));
    else handleSubmit(form, save, '<%entity.label%> created successfully', '<%entity.page%>');
  });
}

async function handleSubmit(form, save, successMessage, nextPage) {
  clearFieldErrors(form);
  const data = serializeForm(form);
  const errors = Object.entries(validate(data, rules)).filter(([, message]) => message);
  for (const [name, message] of errors) showFieldError(form, name, message);
  if (errors.length) return showFirstError(form);

  const button = form.querySelector('#submit-btn');
  setButtonLoading(button, true);
  try {
    await save(data);
    forgetForm();
    showSuccess(successMessage);
    if (document.contains(form)) router.navigate(nextPage);
  } catch (error) {
%% if backend.need
    showError(`Failed to save: ${await withNames(error.message)}`);
%% else
    // The form asks for everything that the server requires, unless the server was started before that changed.
    const advice = / is required$/.test(error.message) ? '. Restart the server, then try again.' : '';
    showError(`Failed to save: ${await withNames(error.message)}${advice}`);
%% end
  }
  setButtonLoading(button, false);
}

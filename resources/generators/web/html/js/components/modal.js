// A dialog. Only one can be open at a time.
import { escapeHtml } from '../utils/formatters.js';

const SIZES = { sm: 'max-w-sm', md: 'max-w-md', lg: 'max-w-lg', xl: 'max-w-xl' };

let current = null;
let opener = null;

/** Keeps the keyboard focus inside the dialog. */
function trapFocus(container, isTrapped) {
  for (const other of container.parentElement.children) other.inert = isTrapped && other !== container;
}

function answer(callbackName) {
  const callback = current && current[callbackName];
  closeModal();
  if (callback) callback();
}

document.addEventListener('keydown', (event) => event.key === 'Escape' && answer('onCancel'));

/** `content` is HTML. Cancels any dialog that's already open. */
export function showModal(options) {
  const { title, content, onConfirm, confirmText = 'Confirm', cancelText = 'Cancel', size } = options;
  const { confirmClass = 'bg-primary-600 hover:bg-primary-700 text-white' } = options;
  const container = document.getElementById('modal-container');
  if (!container) return;
  answer('onCancel');
  current = options;
  container.innerHTML = `
    <div class="fixed inset-0 z-50 flex items-center justify-center p-4">
      <div data-answer="onCancel" class="modal-backdrop absolute inset-0 bg-black bg-opacity-50"></div>
      <div role="dialog" aria-modal="true" class="modal-content relative w-full rounded-lg bg-white shadow-xl ${SIZES[size] || SIZES.md}">
        <div class="flex items-center justify-between border-b px-6 py-4">
          <h3 class="text-lg font-semibold">${escapeHtml(title)}</h3>
          <button data-answer="onCancel" aria-label="Close" class="text-gray-400 hover:text-gray-600">✕</button>
        </div>
        <div class="break-words px-6 py-4">${content}</div>
        <div class="flex justify-end gap-2 border-t px-6 py-4">
          <button data-answer="onCancel" class="rounded-lg bg-gray-100 px-4 py-2 hover:bg-gray-200">${escapeHtml(cancelText)}</button>
          ${onConfirm ? `<button data-answer="onConfirm" class="rounded-lg px-4 py-2 ${confirmClass}">${escapeHtml(confirmText)}</button>` : ''}
        </div>
      </div>
    </div>`;
  for (const control of container.querySelectorAll('[data-answer]')) control.addEventListener('click', () => answer(control.dataset.answer));
  opener = document.activeElement;
  trapFocus(container, true);
  container.querySelector('button').focus();
}

export function closeModal() {
  const container = document.getElementById('modal-container');
  if (container && current) {
    container.textContent = '';
    trapFocus(container, false);
    opener.focus();
  }
  current = null;
}

/** Resolves to true if the user confirms, and to false otherwise. */
export function confirmModal(message, options = {}) {
  const defaults = { title: 'Confirm', confirmText: 'Yes', cancelText: 'No', confirmClass: 'bg-red-600 hover:bg-red-700 text-white' };
  const content = `<p class="text-gray-600">${escapeHtml(message)}</p>`;
  return new Promise((resolve) =>
    showModal(Object.assign(defaults, options, { content, onConfirm: () => resolve(true), onCancel: () => resolve(false) })),
  );
}

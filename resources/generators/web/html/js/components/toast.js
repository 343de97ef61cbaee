import { escapeHtml } from '../utils/formatters.js';

const TOAST_DURATION = 4000;
const TYPES = {
  success: { color: 'bg-green-500', icon: 'M5 13l4 4L19 7' },
  error: { color: 'bg-red-500', icon: 'M6 18L18 6M6 6l12 12' },
  warning: { color: 'bg-yellow-500', icon: 'M12 3L2 21h20L12 3zm0 7v5m0 3h.01' },
  info: { color: 'bg-blue-500', icon: 'M12 3a9 9 0 100 18 9 9 0 000-18zm0 8v5m0-8h.01' },
};

export function showToast(message, type = 'info') {
  const container = document.getElementById('toast-container');
  if (!container) return;
  const { color, icon } = TYPES[type] || TYPES.info;
  const toast = document.createElement('div');
  toast.setAttribute('role', 'status');
  toast.className = `toast-enter flex max-w-xs items-center gap-3 rounded-lg px-4 py-3 text-white shadow-lg ${color}`;
  toast.innerHTML = `
    <svg width="20" height="20" class="shrink-0" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" viewBox="0 0 24 24"><path d="${icon}" /></svg>
    <span class="min-w-0 flex-1 break-words">${escapeHtml(message)}</span>
    <button aria-label="Close">✕</button>`;
  const dismiss = () => {
    toast.classList.remove('toast-enter');
    toast.classList.add('toast-exit');
    setTimeout(() => toast.remove(), 300);
  };
  toast.querySelector('button').addEventListener('click', dismiss);
  setTimeout(dismiss, TOAST_DURATION);
  container.appendChild(toast);
}

export const showSuccess = (message) => showToast(message, 'success');
export const showError = (message) => showToast(message, 'error');
export const showWarning = (message) => showToast(message, 'warning');
export const showInfo = (message) => showToast(message, 'info');

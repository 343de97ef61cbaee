%% include shared/ui/button.inc

const SPINNER = `
  <svg class="animate-spin -ml-1 mr-2 h-4 w-4" fill="none" viewBox="0 0 24 24">
    %% include shared/ui/spinner.inc
  </svg>`;

export class Button {
  static create({ text = '', variant = 'primary', size = 'md', disabled = false, loading = false, type = 'button', fullWidth = false, onClick = null } = {}) {
    const button = Object.assign(document.createElement('button'), { type, disabled: disabled || loading, textContent: text });
    button.className = [base, variants[variant] || variants.primary, sizes[size] || sizes.md, fullWidth ? 'w-full' : ''].join(' ');
    if (loading) button.insertAdjacentHTML('afterbegin', SPINNER);
    if (typeof onClick === 'function') button.addEventListener('click', onClick);
    return button;
  }
}

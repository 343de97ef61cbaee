const sizes = { sm: 'h-4 w-4', md: 'h-8 w-8', lg: 'h-12 w-12', xl: 'h-16 w-16' };

%% include element.inc

export class LoadingSpinner {
  static create({ size = 'md', color = 'text-blue-600', fullScreen = false, text = '' } = {}) {
    const box = element('div', `flex flex-col items-center justify-center ${fullScreen ? 'fixed inset-0 z-50 bg-white bg-opacity-75' : ''}`);
    box.innerHTML = `
      <svg class="animate-spin ${sizes[size] || sizes.md} ${color}" fill="none" viewBox="0 0 24 24">
        %% include shared/ui/spinner.inc
      </svg>`;
    if (text) box.appendChild(element('p', 'mt-2 text-sm text-gray-500', text));
    return box;
  }

  static showOverlay(text = 'Loading...') {
    return document.body.appendChild(LoadingSpinner.create({ size: 'lg', fullScreen: true, text }));
  }

  static hideOverlay(overlay) {
    if (overlay) overlay.remove();
  }
}

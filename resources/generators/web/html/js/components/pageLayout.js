const widths = { sm: 'max-w-screen-sm', md: 'max-w-screen-md', lg: 'max-w-screen-lg', xl: 'max-w-screen-xl', '2xl': 'max-w-screen-2xl', full: 'max-w-full' };

export function createPageLayout({ maxWidth = '2xl', padding = true } = {}) {
  const layout = document.createElement('div');
  layout.className = `mx-auto w-full ${widths[maxWidth] || widths['2xl']} ${padding ? 'px-4 py-6' : ''}`;
  return layout;
}

export default { createPageLayout };

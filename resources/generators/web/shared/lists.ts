// Remembers where each list was left: the query string with the page, and the scroll position
const places = new Map<string, { query: string; top: number }>();

/** Call this when you open a record, the form for a new one, or another page of the list. */
export function leaveList(path: string): void {
  places.set(path, { query: window.location.search, top: window.scrollY });
%% if family.isSvelte
%% else
  window.history.replaceState({ ...window.history.state, top: window.scrollY }, ''); // for the browser's Back button
%% end
}

/** Returns the path of a list, with the page on which it was left. */
export const pathToList = (path: string) => path + (places.get(path)?.query ?? '');

/** Call this when a page of the list is shown. */
export function returnToList(path: string): void {
  const place = places.get(path);
%% if family.isSvelte
  if (place?.query === window.location.search) window.scrollTo(0, place.top); // otherwise, SvelteKit has already scrolled
%% else
  window.scrollTo(0, window.history.state?.top ?? (place?.query === window.location.search ? place.top : 0));
%% end
}
%% if family.isSvelte
%% else

/** Scrolls to the first error message in a form. */
export function showFirstMessage(): void {
  const message = document.querySelector('form [role=alert]:not(:empty)');
  message?.scrollIntoView({ block: 'center' });
  message?.parentElement?.querySelector<HTMLElement>('input, select, textarea')?.focus({ preventScroll: true });
}
%% end
%% if family.isReact
%% else

/** Shows a message for a few seconds. */
export function showNotice(text: string): void {
  const notice = document.body.appendChild(document.createElement('p'));
  notice.className = 'fixed bottom-4 right-4 z-50 max-w-xs break-words rounded-lg bg-green-700 px-4 py-3 text-white shadow-lg';
  notice.setAttribute('role', 'status');
  notice.textContent = text;
  setTimeout(() => notice.remove(), 4000);
}
%% end

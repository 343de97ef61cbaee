// Remembers the scroll position of each list
const scrollPositions = new Map<string, number>();

/** Call this when you open a record or the form for a new one. */
export function leaveList(name: string): void {
  scrollPositions.set(name, window.scrollY);
}

/** Call this when the list is shown. */
export function returnToList(name: string): void {
  window.scrollTo(0, scrollPositions.get(name) ?? 0);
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

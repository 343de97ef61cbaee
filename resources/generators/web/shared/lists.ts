// Whoever comes back to a list finds it where it was left.
const places = new Map<string, number>();

/** To be called when one of its records, or a form for a new one, is opened. */
export function leaveList(name: string): void {
  places.set(name, window.scrollY);
}

/** To be called when it has been drawn. */
export function returnToList(name: string): void {
  window.scrollTo(0, places.get(name) ?? 0);
}
%% if family.isSvelte
%% else

/** To be called when a form has refused its inputs: the first message may be out of sight. */
export function showFirstMessage(): void {
  const message = document.querySelector('form [role=alert]:not(:empty)');
  message?.scrollIntoView({ block: 'center' });
  message?.parentElement?.querySelector<HTMLElement>('input, select, textarea')?.focus({ preventScroll: true });
}
%% end
%% if family.isReact
%% else

/** Says for a moment what was done, while the next page opens. */
export function tell(text: string): void {
  const notice = document.body.appendChild(document.createElement('p'));
  notice.className = 'fixed bottom-4 right-4 z-50 max-w-xs break-words rounded-lg bg-green-700 px-4 py-3 text-white shadow-lg';
  notice.setAttribute('role', 'status');
  notice.textContent = text;
  setTimeout(() => notice.remove(), 4000);
}
%% end

%% if app.hasAuth
// Keeps what people type in a form while the page reloads, or until they log back in after their session has ended
%% else
// Keeps what people type in a form while the page reloads
%% end
const KEY = 'unsaved-form';

interface OpenForm {
  page: string;
  visit?: string;
%% if app.hasAuth
  account?: string;
%% end
  original: string;
  read: () => object;
}

let form: OpenForm | undefined;
let rejected: Record<string, unknown> = {}; // what was typed into inputs that don't accept it anymore
%% if family.isAngular
%% else
let updates = 0; // that the development server has announced, but not finished
%% end
const readSaved = () => JSON.parse(sessionStorage.getItem(KEY) ?? '{}');

/** Returns the field in which the user is typing, and what's selected there. */
function currentCursor() {
  const { id, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement;
  return { id, selectionStart, selectionEnd };
}

function moveCursor({ id, selectionStart, selectionEnd }: ReturnType<typeof currentCursor>): void {
  const typed = Reflect.get(window, 'earlyKeys')?.splice(0).join(''); // collected by a script in the page's <head>
  const field = document.getElementById(id) as HTMLInputElement | null;
  if (!field || document.activeElement !== document.body) return; // the user may have clicked somewhere else
  field.focus();
  if (typeof selectionStart === 'number') field.setSelectionRange(selectionStart, selectionEnd); // only text fields have a selection
  if (typed) document.execCommand('insertText', false, typed);
}

/** Returns an id that stays the same when the page reloads, but not when the user opens the same page again. */
const currentVisit = (): string | undefined => Reflect.get(window, 'navigation')?.currentEntry?.key;
%% if app.hasAuth

/** Returns the id of the account that's logged in. It's in the access token. */
function currentAccount(): string | undefined {
  try {
%% if family.isReact
    const token = JSON.parse(localStorage.getItem('auth-storage')!).state.accessToken;
%% else
    const token = localStorage.getItem('accessToken')!;
%% end
    return JSON.parse(atob(token.split('.')[1])).sub;
  } catch {
    return undefined;
  }
}
%% end

// If a method has the same name as the field, the input's name has a suffix.
const fieldFor = (input: string) => document.getElementById(`field-${input}`) ?? document.getElementById(`field-${input.replace(/Input$/, '')}`);

/** Returns the names of the records that are selected in a field. */
const selectedNames = (input: string) =>
  Array.from(fieldFor(input)?.querySelectorAll(':checked') ?? [], (choice) => (choice.closest('label') ?? choice).textContent?.trim()).join(', ');

/** Converts what was typed to the input's current type, which may be new. Returns undefined if that's impossible. */
function fitting(typed: unknown, current: unknown): unknown {
  const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value === 'boolean' ? 'checkbox' : 'text');
  if (kindOf(typed) !== kindOf(current)) return undefined;
  if (typeof current === 'string') return String(typed ?? '');
  if (typeof typed !== 'string') return typed;
  return typed.trim() && !Number.isNaN(Number(typed)) ? Number(typed) : undefined;
}

/**
 * Shows what was typed into inputs that don't accept it anymore, because they're for a number or a date by now, or
 * because they're gone.
 */
function showRejected(inputs: object, current: object, open: OpenForm): void {
  document.querySelectorAll('.rejected-text').forEach((note) => note.remove());
  for (const [name, typed] of Object.entries(inputs)) {
    if (!['string', 'number'].includes(typeof typed) || !String(typed).trim()) continue;
    const field = fieldFor(name);
    const note = document.createElement('p');
    note.className = 'rejected-text mt-1 whitespace-pre-wrap break-words text-sm text-red-600';
    note.textContent = `You typed "${typed}"${field ? ", but that doesn't fit here anymore" : ' into a field that no longer exists'}.`;
    if (field instanceof HTMLInputElement) {
      const copy = field.cloneNode() as HTMLInputElement;
      copy.value = String(typed);
      if (copy.value) continue;
%% if family.isReact
      // React ignores the event if a script sets the value directly.
      Reflect.set(HTMLInputElement.prototype, 'value', String(Reflect.get(current, name) ?? ''), field);
%% else
      field.value = String(Reflect.get(current, name) ?? '');
%% end
      for (const type of ['input', 'focusout']) field.dispatchEvent(new Event(type, { bubbles: true })); // tells the framework
      open.original = JSON.stringify({ ...JSON.parse(open.original), [name]: Reflect.get(open.read(), name) });
      field.after(note);
    } else if (!field) {
      document.querySelector('form')?.lastElementChild?.before(note);
    } else {
      continue;
    }
    rejected[name] = typed;
  }
}

/** Call this when a form is open and filled in. `read` has to return its inputs. Returns the inputs to restore, if any. */
export function restoreForm<Inputs extends object>(read: () => Inputs): Partial<Inputs> {
  const saved = readSaved();
%% if family.isAngular
  setTimeout(() => sessionStorage.removeItem(KEY)); // deferred, because frameworks may create a page twice
%% else
  // Deferred, because frameworks may create a page twice. Each update creates it again.
  setTimeout(() => updates || sessionStorage.removeItem(KEY));
%% end
  const [page, visit] = [window.location.pathname, currentVisit()];
  rejected = {};
%% if app.hasAuth
  const account = currentAccount();
  form = { page, visit, account, original: JSON.stringify(read()), read };
  if (!account || saved.account !== account || saved.page !== page || (saved.visit && saved.visit !== visit)) return {};
%% else
  form = { page, visit, original: JSON.stringify(read()), read };
  if (saved.page !== page || saved.visit !== visit) return {};
%% end
  form.original = JSON.stringify({ ...read(), ...saved.original });
  const current = read();
  // In a field that no longer refers to records, their ids would mean nothing.
  const isText = (name: string) => saved.names?.[name] && !Array.isArray(Reflect.get(current, name));
  const typedInputs = Object.entries(saved.inputs).map(([name, typed]) => [name, isText(name) ? saved.names[name] : typed]);
  setTimeout(() => { // the form may not be on the page yet
    if (form) showRejected(Object.fromEntries(typedInputs), current, form);
    if (saved.cursor) moveCursor(saved.cursor);
  });
  const inputs = typedInputs.map(([name, typed]) => [name, fitting(typed, Reflect.get(current, name))]);
  return Object.fromEntries(inputs.filter(([, value]) => value !== undefined));
}

function keep(visit?: string): void {
  if (!form || form.page !== window.location.pathname || form.visit !== currentVisit()) return;
  const values = form.read();
  // Vue clears a form that the development server replaces. What was typed has already been kept then.
  if (Object.values(values).every((value) => value === undefined)) return;
  const original = JSON.parse(form.original);
  // Unchanged inputs aren't kept, because the record may have changed by then.
  const isTyped = ([name, value]: [string, unknown]) => value !== undefined && JSON.stringify(value) !== JSON.stringify(original[name]);
  const typed = Object.entries({ ...rejected, ...Object.fromEntries(Object.entries(values).filter(isTyped)) });
  const cursor = document.activeElement === document.body ? { ...currentCursor(), ...readSaved().cursor } : currentCursor();
  if (!typed.length && !cursor.id) return sessionStorage.removeItem(KEY);
  const references = typed.filter(([, value]) => Array.isArray(value));
  const [inputs, before, names] = [
    typed,
    typed.map(([name]) => [name, original[name]]),
    references.map(([name]) => [name, selectedNames(name)]),
  ].map(Object.fromEntries);
%% if app.hasAuth
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, visit, account: form.account, inputs, names, original: before, cursor }));
%% else
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, visit, inputs, names, original: before, cursor }));
%% end
}
%% if app.hasAuth

/** Call this when the session has ended, before the login page opens. */
export function keepForm(): void {
  keep();
  form = undefined;
}

/** Returns the page from ?redirect=. It's always on this website, to prevent open redirects. */
export function pageAfterLogin(): string {
  const redirect = new URLSearchParams(window.location.search).get('redirect') ?? '';
  return `/${redirect.replace(/^[\s/\\]+/, '')}`;
}
%% end

/** Call this when a new record has been saved, but its form stays open. Reloading the page then edits that record. */
export function continueAt(page: string): void {
  window.history.replaceState(window.history.state, '', page);
  if (form) form.page = window.location.pathname;
}

const keepWhileReloading = () => {
  const visit = currentVisit();
  if (visit) keep(visit);
};
globalThis.addEventListener?.('pagehide', keepWhileReloading);
%% if family.isAngular
%% else
// When a file changes, the development server replaces components on the open page.
import.meta.hot?.on('vite:beforeUpdate', () => {
  updates += 1;
  keepWhileReloading();
});
import.meta.hot?.on('vite:afterUpdate', () => (updates = Math.max(updates - 1, 0)));
globalThis.addEventListener?.('input', () => updates && keepWhileReloading());
%% end

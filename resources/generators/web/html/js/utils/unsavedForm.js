%% if app.hasAuth
// Keeps what people type in a form while the page reloads, or until they log back in after their session has ended
%% else
// Keeps what people type in a form while the page reloads
%% end
const KEY = 'unsaved-form';
const currentPage = () => window.location.hash.split('?')[0];
/** Returns an id that stays the same when the page reloads, but not when the user opens the same page again. */
const currentVisit = () => (window.navigation && window.navigation.currentEntry ? window.navigation.currentEntry.key : '');

let form = null;
let rejected = {}; // what was typed into inputs that don't accept it anymore
%% if app.hasAuth

/** Returns the id of the account that's logged in. It's in the access token. */
function currentAccount() {
  try {
    return JSON.parse(atob(localStorage.getItem('accessToken').split('.')[1])).sub;
  } catch (error) {
    return undefined;
  }
}
%% end

const isChoice = (field) => Boolean(field && field.dataset.entity);

/**
 * Returns what can be restored. The rest is shown in notes, because its inputs no longer exist, or now require a number or a date.
 */
function withoutRejected({ inputs, names = {} }) {
  const accepted = {};
  for (const [name, kept] of Object.entries(inputs)) {
    const field = document.querySelector(`form [name="${name}"]`);
    const typed = Array.isArray(kept) && !isChoice(field) ? names[name] : kept; // ids mean nothing in other inputs
    const fitsKind = field && typed !== undefined && (field.type === 'checkbox') === (typeof typed === 'boolean');
    const copy = field instanceof HTMLInputElement && typeof typed === 'string' ? field.cloneNode() : { value: typed };
    copy.value = typed;
    if (fitsKind && (copy.value || !typed)) {
      accepted[name] = typed;
      continue;
    }
    if (!['string', 'number'].includes(typeof typed)) continue;
    rejected[name] = typed;
    const note = document.createElement('p');
    note.className = 'mt-1 whitespace-pre-wrap break-words text-sm text-red-600';
    note.textContent = `You typed "${typed}"${field ? ", but that doesn't fit here anymore" : ' into a field that no longer exists'}.`;
    if (field) field.after(note);
    else document.querySelector('form').lastElementChild.before(note);
  }
  return accepted;
}

/** Call this when a form is open and filled in. `read` has to return its inputs. Returns the inputs to restore, if any. */
export function restoreForm(read) {
  const saved = JSON.parse(sessionStorage.getItem(KEY) || '{}');
  sessionStorage.removeItem(KEY);
  const [page, visit] = [currentPage(), currentVisit()];
  rejected = {};
%% if app.hasAuth
  const account = currentAccount();
  form = { page, visit, account, original: JSON.stringify(read()), read };
  return account && saved.account === account && saved.page === page && (!saved.visit || saved.visit === visit) ? withoutRejected(saved) : {};
%% else
  form = { page, visit, original: JSON.stringify(read()), read };
  return saved.page === page && saved.visit === visit ? withoutRejected(saved) : {};
%% end
}

function keep(visit) {
  if (!form || form.page !== currentPage() || form.visit !== currentVisit()) return;
  const original = JSON.parse(form.original);
  // Unchanged inputs aren't kept, because the record may have changed by then.
  const isTyped = ([name, value]) => value !== undefined && JSON.stringify(value) !== JSON.stringify(original[name]);
  const names = {}; // of the chosen records
  const toKept = ([name, value]) => {
    const field = document.querySelector(`form [name="${name}"]`);
    if (!value || !isChoice(field)) return [name, value];
    names[name] = Array.from(field.querySelectorAll(':checked'), (choice) => (choice.closest('label') || choice).textContent.trim()).join(', ');
    return [name, [value].flat()]; // an id alone would look like a typed number
  };
  const typed = Object.entries(Object.assign({}, rejected, Object.fromEntries(Object.entries(form.read()).filter(isTyped).map(toKept))));
  if (!typed.length) return;
%% if app.hasAuth
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, visit, account: form.account, inputs: Object.fromEntries(typed), names }));
%% else
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, visit, inputs: Object.fromEntries(typed), names }));
%% end
}
%% if app.hasAuth

/** Call this when the session has ended, before the login page opens. */
export function keepForm() {
  keep();
  form = null;
}
%% end

/** Call this when a new record has been saved, but its form stays open. Reloading the page then edits that record. */
export function continueAt(page) {
  window.history.replaceState(window.history.state, '', `#${page}`);
  if (form) form.page = currentPage();
}

window.addEventListener('pagehide', () => currentVisit() && keep(currentVisit()));

// Keeps what somebody has typed into a form if their session ends, until they've logged in again
const KEY = 'unsaved-form';
const currentPage = () => window.location.hash.split('?')[0];

let form = null;

/** Call this when a form is open and filled in. `read` has to return its inputs. Returns the inputs to restore, if any. */
export function restoreForm(read) {
  const page = currentPage();
  form = { page, original: JSON.stringify(read()), read };
  const saved = JSON.parse(sessionStorage.getItem(KEY) || '{}');
  sessionStorage.removeItem(KEY);
  return saved.page === page ? saved.inputs : {};
}

/** Call this when the session has ended, before the login page opens. */
export function keepForm() {
  if (!form || form.page !== currentPage()) return;
  const original = JSON.parse(form.original);
  // Unchanged inputs aren't kept, because the record may have changed by then.
  const typed = Object.entries(form.read()).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(original[name]));
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, inputs: Object.fromEntries(typed) }));
}

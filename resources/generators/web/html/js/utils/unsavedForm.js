// If the session ends while someone is filling in a form, keeps what they typed until they log back in
const KEY = 'unsaved-form';
const currentPage = () => window.location.hash.split('?')[0];

let form = null;

/** Returns the id of the account that's logged in. It's in the access token. */
function currentAccount() {
  try {
    return JSON.parse(atob(localStorage.getItem('accessToken').split('.')[1])).sub;
  } catch (error) {
    return undefined;
  }
}

/** Call this when a form is open and filled in. `read` has to return its inputs. Returns the inputs to restore, if any. */
export function restoreForm(read) {
  const page = currentPage();
  const account = currentAccount();
  form = { page, account, original: JSON.stringify(read()), read };
  const saved = JSON.parse(sessionStorage.getItem(KEY) || '{}');
  sessionStorage.removeItem(KEY);
  return account && saved.account === account && saved.page === page ? saved.inputs : {};
}

/** Call this when the session has ended, before the login page opens. */
export function keepForm() {
  if (!form || form.page !== currentPage()) return;
  const original = JSON.parse(form.original);
  // Unchanged inputs aren't kept, because the record may have changed by then.
  const typed = Object.entries(form.read()).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(original[name]));
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, account: form.account, inputs: Object.fromEntries(typed) }));
}

%% if app.hasAuth
// Keeps what people type in a form until it's saved, even if the page reloads or their session ends
%% else
// Keeps what people type in a form until it's saved, even if the page reloads
%% end
const KEY = 'unsaved-form';
%% if app.hasAuth

/** Returns the id of the account that's logged in. It's in the access token. */
function currentAccount() {
  try {
    return JSON.parse(atob(localStorage.getItem('accessToken').split('.')[1])).sub;
  } catch (error) {
    return undefined;
  }
}

const currentPage = () => `${currentAccount()} ${window.location.hash}`;
%% else
const currentPage = () => window.location.hash;
%% end

let keep = () => {};
for (const type of ['input', 'change']) window.addEventListener(type, () => keep());

/** Call this when a form shows its record. `read` has to return its inputs. Returns what was typed there, but not saved. */
export function restoreForm(read) {
  const page = currentPage();
  const original = read();
  keep = () => {
    if (currentPage() !== page) return;
    const typed = Object.entries(read()).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(original[name]));
    sessionStorage.setItem(KEY, JSON.stringify({ page, inputs: Object.fromEntries(typed) }));
  };
  const saved = JSON.parse(sessionStorage.getItem(KEY) || '{}');
  return saved.page === page ? saved.inputs : {};
}

/** Call this when the user has saved or canceled the form. */
export function forgetForm() {
  keep = () => {};
  sessionStorage.removeItem(KEY);
}

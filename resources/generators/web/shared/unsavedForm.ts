// If the session ends while someone is filling in a form, keeps what they typed until they log back in.
const KEY = 'unsaved-form';

interface OpenForm {
  page: string;
  account?: string;
  original: string;
  read: () => object;
}

let form: OpenForm | undefined;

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

/** Call this when a form is open and filled in. `read` has to return its inputs. Returns the inputs to restore, if any. */
export function restoreForm<Inputs extends object>(read: () => Inputs): Partial<Inputs> {
  const page = window.location.pathname;
  const account = currentAccount();
  form = { page, account, original: JSON.stringify(read()), read };
  const saved = JSON.parse(sessionStorage.getItem(KEY) ?? '{}');
  setTimeout(() => sessionStorage.removeItem(KEY)); // deferred, because frameworks may create a page twice
  return account && saved.account === account && saved.page === page ? saved.inputs : {};
}

/** Call this when the session has ended, before the login page opens. */
export function keepForm(): void {
  if (!form || form.page !== window.location.pathname) return;
  const original = JSON.parse(form.original);
  // Unchanged inputs aren't kept, because the record may have changed by then.
  const typed = Object.entries(form.read()).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(original[name]));
  sessionStorage.setItem(KEY, JSON.stringify({ page: form.page, account: form.account, inputs: Object.fromEntries(typed) }));
}

/** Returns the page from ?redirect=. It's always on this website, to prevent open redirects. */
export function pageAfterLogin(): string {
  const redirect = new URLSearchParams(window.location.search).get('redirect') ?? '';
  return `/${redirect.replace(/^[\s/\\]+/, '')}`;
}

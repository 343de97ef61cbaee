%% if app.hasAuth
// Keeps what people type in a form until it's saved, even if the page reloads or their session ends
%% else
// Keeps what people type in a form until it's saved, even if the page reloads
%% end
const KEY = 'unsaved-form';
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

const currentPage = () => `${currentAccount()} ${window.location.href}`;
%% else
const currentPage = () => window.location.href;
%% end

let keep = () => {};
for (const type of ['input', 'change']) globalThis.addEventListener?.(type, () => keep());

/** Call this when a form shows its record. `read` has to return its inputs. Returns what was typed there, but not saved. */
export function restoreForm<Inputs extends object>(read: () => Inputs): Partial<Inputs> {
  const page = currentPage();
  const saved = JSON.parse(sessionStorage.getItem(KEY) ?? '{}');
  const restored = saved.page === page ? saved.inputs : {};
  const original = JSON.parse(JSON.stringify(read()));
  // Frameworks may create a page twice. The second time, restored inputs look like part of the record.
  const isTyped = ([name, value]: [string, unknown]) => name in restored || JSON.stringify(value) !== JSON.stringify(original[name]);
  keep = () => {
    if (currentPage() !== page) return;
    sessionStorage.setItem(KEY, JSON.stringify({ page, inputs: Object.fromEntries(Object.entries(read()).filter(isTyped)) }));
  };
  return restored;
}

/** Call this when the user has saved or canceled the form. */
export function forgetForm(): void {
  keep = () => {};
  sessionStorage.removeItem(KEY);
}
%% if app.hasAuth

/** Returns the page from ?redirect=. It's always on this website, to prevent open redirects. */
export function pageAfterLogin(): string {
  const redirect = new URLSearchParams(window.location.search).get('redirect') ?? '';
  return `/${redirect.replace(/^[\s/\\]+/, '')}`;
}
%% end

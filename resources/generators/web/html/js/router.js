// Maps the URL's hash to pages
class Router {
  constructor() {
    this.routes = [];
    this.notFound = null;
    window.addEventListener('hashchange', () => this.handleRoute());
    window.addEventListener('load', () => this.handleRoute());
  }

  /** Passes a segment like ":id" to the handler as `params.id`. The first matching route wins. */
  addRoute(path, handler) {
    const names = [];
    const pattern = encodeURI(path).replace(/:(\w+)/g, (_, name) => {
      names.push(name);
      return '([^/]+)';
    });
    this.routes.push({ pattern: new RegExp(`^${pattern}$`), names, handler });
  }

  setNotFound(handler) {
    this.notFound = handler;
  }

  navigate(path) {
    window.location.hash = path;
  }

  getCurrentPath() {
    return window.location.hash.slice(1).split('?')[0] || '/';
  }

  handleRoute() {
    const path = this.getCurrentPath();
    const route = this.routes.find(({ pattern }) => pattern.test(path));
    if (route) {
      const values = path.match(route.pattern).slice(1);
      const params = {};
      route.names.forEach((name, index) => (params[name] = values[index]));
      route.handler(params);
    } else if (this.notFound) {
      this.notFound();
    }
    this.updateActiveNav(path);
  }

  updateActiveNav(currentPath) {
    for (const link of document.querySelectorAll('#nav-links a')) {
      const path = link.hash.slice(1);
      const isActive = currentPath === path || currentPath.startsWith(`${path}/`);
      link.classList.toggle('nav-link-active', isActive);
      link.classList.toggle('bg-primary-600', isActive);
    }
  }
}

export const router = new Router();

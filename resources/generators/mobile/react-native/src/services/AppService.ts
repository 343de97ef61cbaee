%% if entityImports
import { <%entityImports%> } from '../types';
%% end
import { Records } from './Records';

/** Stores the app's data. Screens call these methods instead of changing the data themselves. */
export class AppService {
%% for entity in entities
  private static readonly <%entity.list%> = new Records<<%entity.type%>>('<%entity.name%>', create<%entity.name%>);

  static getAll<%entity.plural%>(): <%entity.type%>[] {
    return AppService.<%entity.list%>.getAll();
  }

  static get<%entity.name%>(id?: string): <%entity.type%> | undefined {
    return AppService.<%entity.list%>.find(id);
  }

  static save<%entity.name%>(item: <%entity.type%>): void {
    AppService.<%entity.list%>.save(item);
  }

  static update<%entity.name%>(item: <%entity.type%>): void {
    AppService.<%entity.list%>.save(item);
  }

  static delete<%entity.name%>(item: <%entity.type%>): void {
    AppService.<%entity.list%>.delete(item.id);
  }

%% end
  // __LLM_SERVICE_METHODS__
}

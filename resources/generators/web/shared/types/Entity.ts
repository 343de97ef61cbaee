%% for other in entity.imports
%% if other.isAuthUser
import type { <%other.name%> } from './auth';
%% else
import type { <%other.name%> } from './<%other.name%>';
%% end
%% end
%% if entity.imports

%% end
%% include shared/types/interface.inc

%% for other in entity.imports
%% if other.isAuthUser
import type { <%other.name%> } from '@core/models/auth.model';
%% else
import type { <%other.name%> } from './<%other.lower%>.interface';
%% end
%% end
%% if entity.imports

%% end
%% include shared/types/interface.inc

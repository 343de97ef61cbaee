//
// AppService.ts
// Business logic service
//
%% if entityNames
import { <%entityNames%> } from '../types';

%% end
/**
 * AppService - Central business logic for the app
 *
 * All business logic methods are static for easy access from any screen.
 * UI components should call these methods and not implement logic directly.
 */
export class AppService {
  // __LLM_SERVICE_METHODS__
  // The LLM will generate appropriate methods based on the app description
}

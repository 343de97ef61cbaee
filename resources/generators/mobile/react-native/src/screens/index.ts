%% for screen in screens
export { <%screen.name%> } from './<%screen.name%>';
%% end


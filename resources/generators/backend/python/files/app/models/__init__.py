"""The data model, with a module for each entity."""
%% for model in models
from . import <%model.file%>
%% end


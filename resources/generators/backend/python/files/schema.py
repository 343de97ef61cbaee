from typing import Optional

%% if entity.pydanticNames
from pydantic import <%entity.pydanticNames%>

%% end
from app.validation import <%entity.validationNames%>


class <%entity.name%>Create(Body):
    """A new <%entity.name%>."""

%% for field in entity.fields
%% if field.isRequired
%% if field.needsAlias
    <%field.attribute%>: <%field.type.python%> = Field(..., alias="<%field.key%>")
%% else
    <%field.attribute%>: <%field.type.python%>
%% end
%% else
    %% include optional-field.inc
%% end
%% end


class <%entity.name%>Update(Body):
    """Only what it carries is changed."""

%% for field in entity.fields
    %% include optional-field.inc
%% end


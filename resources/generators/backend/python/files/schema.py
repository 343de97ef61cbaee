from typing import Optional

%% if entity.pydanticNames
from pydantic import <%entity.pydanticNames%>

%% end
from app.responses import ApiListResponse, ApiResponse
from app.validation import <%entity.validationNames%>


class <%entity.name%>Create(Body):
    """The request body for a new <%entity.name%>."""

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


%% if entity.changesLists
class <%entity.name%>Update(ListUpdate):
%% else
class <%entity.name%>Update(Body):
%% end
    """The request body for an update, which changes only the fields that it contains."""

%% for field in entity.fields
    %% include optional-field.inc
%% end


class <%entity.name%>Record(<%entity.name%>Create):
    """<%entity.name%> in a response."""

    id: int
%% for field in entity.fields
%% if field.isList
%% if field.needsAlias
    <%field.attribute%>: Ids = Field(..., alias="<%field.key%>")
%% else
    <%field.attribute%>: Ids
%% end
%% elif field.isRequired
%% if field.default
%% else
    %% include optional-field.inc
%% end
%% end
%% end
    created_at: str
    updated_at: str


class <%entity.name%>Response(ApiResponse):
    data: <%entity.name%>Record


class <%entity.name%>ListResponse(ApiListResponse):
    data: list[<%entity.name%>Record]


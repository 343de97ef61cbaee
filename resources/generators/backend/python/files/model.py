%% if entity.usedBy
from app.storage import Field, Storage, Use
%% else
from app.storage import Field, Storage
%% end

storage = Storage(
    name="<%entity.name%>",
    table="<%entity.table%>",
    fields=[
%% for field in entity.fields
%% if field.hasTable
        Field("<%field.key%>", "list", "<%field.column%>", target="<%field.targetTable%>", table="<%field.table%>"),
%% elif field.otherSide
%% if field.otherSide.isRequired
        Field("<%field.key%>", "list", "", target="<%field.targetTable%>", other_side="<%field.otherSide.column%>", keeps_items=True),
%% else
        Field("<%field.key%>", "list", "", target="<%field.targetTable%>", other_side="<%field.otherSide.column%>"),
%% end
%% elif field.targetTable
%% if field.isRequired
        Field("<%field.key%>", "<%field.type.js%>", "<%field.column%>", required=True, target="<%field.targetTable%>"),
%% else
        Field("<%field.key%>", "<%field.type.js%>", "<%field.column%>", target="<%field.targetTable%>"),
%% end
%% elif field.isRequired
        Field("<%field.key%>", "<%field.type.js%>", "<%field.column%>", required=True),
%% else
        Field("<%field.key%>", "<%field.type.js%>", "<%field.column%>"),
%% end
%% end
    ],
%% if entity.usedBy
    used_by=[
%% for use in entity.usedBy
        Use("<%use.name%>", "<%use.table%>", "<%use.column%>", "<%use.owner%>"),
%% end
    ],
%% else
    used_by=[],
%% end
)


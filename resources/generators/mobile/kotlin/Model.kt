package <%package%>.models

import java.util.UUID

data class <%name%>(
%% for field in fields join ","
    val <%field.name%>: <%field.type%> = <%field.default%>
%% end
)

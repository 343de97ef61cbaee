package <%package%>.models

%% if hasDay
import java.time.LocalDate
%% end
import java.util.UUID

data class <%name%>(
%% for field in fields join ","
    val <%field.name%>: <%field.type%> = <%field.default%>
%% end
)

//
// <%name%>.kt
// Generated Kotlin data class
//

package <%package%>.models

import java.util.UUID
data class <%name%>(
%% if addsId
    val id: String = UUID.randomUUID().toString(),
%% end
%% for field in fields join ","
    val <%field.name%>: <%field.type%> = <%field.default%>
%% end
)


import Foundation

struct <%name%>: Identifiable, Codable, Hashable {
    let id: UUID
%% for field in fields
    var <%field.name%>: <%field.type%>
%% end

    init(<%parameters%>) {
        self.id = id
%% for field in fields
        self.<%field.name%> = <%field.name%>
%% end
    }
%% if hasKeys

    enum CodingKeys: String, CodingKey {
        case id
%% for field in fields
%% if field.key
        case <%field.name%> = "<%field.key%>"
%% else
        case <%field.name%>
%% end
%% end
    }
%% end
}

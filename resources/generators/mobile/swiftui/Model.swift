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

    /// What an earlier version of the app has stored may lack a field, or hold another type there.
    init(from decoder: Decoder) throws {
        let stored = try decoder.container(keyedBy: CodingKeys.self)
        self.id = try stored.decode(UUID.self, forKey: .id)
%% for field in fields
        self.<%field.name%> = (try? stored.decodeIfPresent(<%field.storedType%>.self, forKey: .<%field.name%>))<%field.orConverted%><%field.orDefault%>
%% end
    }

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
}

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

    /// In data from an earlier version of the app, fields may be missing.
    init(from decoder: Decoder) throws {
        let stored = try decoder.container(keyedBy: CodingKeys.self)
        self.id = try stored.decode(UUID.self, forKey: .id)
%% for field in fields
        self.<%field.name%> = (try? stored.decodeIfPresent(<%field.storedType%>.self, forKey: .<%field.name%>))<%field.orDefault%>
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

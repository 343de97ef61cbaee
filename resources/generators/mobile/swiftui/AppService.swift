import Foundation
import Observation

/// The app's records and what it does with them. Views that read them are drawn anew when they change.
@Observable
class AppService {
    static let shared = AppService()

%% if models
%% for model in models
    private var <%model.list%>: [<%model.name%>] = AppService.stored("<%model.name%>")
%% end

    /// Stores what the models fill in where a record of an earlier version lacks a field, so that it stays so.
    private init() {
%% for model in models
        store(<%model.list%>, as: "<%model.name%>")
%% end
    }

    /// The records of earlier runs.
    private static func stored<Record: Codable>(_ name: String) -> [Record] {
        guard let data = UserDefaults.standard.data(forKey: name) else { return [] }
        if let records = try? PropertyListDecoder().decode([Record].self, from: data) {
            if !isWhole(data, read: records) { UserDefaults.standard.set(data, forKey: "\(name) until \(Date())") }
            return records
        }
        // Kept aside, since the next change writes over it.
        UserDefaults.standard.set(data, forKey: "\(name) that can't be read")
        return []
    }

    private static func isWhole<Record: Encodable>(_ stored: Data, read records: [Record]) -> Bool {
        func values(_ data: Data?) -> Any? {
            data.flatMap { try? PropertyListSerialization.propertyList(from: $0, format: nil) }
        }
        return isKept(values(stored) as Any, in: values(try? PropertyListEncoder().encode(records)))
    }

    /// Whether each stored value is still there once it has been read.
    private static func isKept(_ stored: Any, in read: Any?) -> Bool {
        if let stored = stored as? [String: Any], let read = read as? [String: Any] {
            return stored.allSatisfy { isKept($0.value, in: read[$0.key]) }
        }
        if let stored = stored as? [Any], let read = read as? [Any] {
            return stored.count == read.count && zip(stored, read).allSatisfy { isKept($0, in: $1) }
        }
        return (stored as AnyObject).isEqual(read)
    }

    private func store<Record: Encodable>(_ records: [Record], as name: String) {
        if let data = try? PropertyListEncoder().encode(records) {
            UserDefaults.standard.set(data, forKey: name)
        }
    }
%% for model in models

    func getAll<%model.plural%>() -> [<%model.name%>] {
        return <%model.list%>
    }

    func save<%model.noun%>(_ item: <%model.name%>) {
        <%model.list%>.append(item)
        store(<%model.list%>, as: "<%model.name%>")
    }

    func update<%model.noun%>(_ item: <%model.name%>) {
        if let index = <%model.list%>.firstIndex(where: { $0.id == item.id }) {
            <%model.list%>[index] = item
            store(<%model.list%>, as: "<%model.name%>")
        }
%% for holder in model.holders
        <%holder.list%> = <%holder.list%>.map { with(item, in: $0) }
        store(<%holder.list%>, as: "<%holder.name%>")
%% end
    }
%% for holder in model.holders

    /// It holds copies, which change with the item.
    private func with(_ item: <%model.name%>, in record: <%holder.name%>) -> <%holder.name%> {
        var changed = record
%% for field in holder.fields
        changed.<%field.name%> = <%field.value%>
%% end
        return changed
    }
%% end

    func delete<%model.noun%>(_ item: <%model.name%>) {
        <%model.list%>.removeAll { $0.id == item.id }
        store(<%model.list%>, as: "<%model.name%>")
    }
%% end
%% else
    private init() {}

    // __LLM_SERVICE_METHODS__
    // Add methods that views will call for business logic operations
%% end
}

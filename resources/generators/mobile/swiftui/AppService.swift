%% if models
import Observation
import UIKit
%% else
import Foundation
import Observation
%% end

/// Stores the app's data. Views that use it are updated when it changes.
@Observable
class AppService {
    static let shared = AppService()

%% if models
    /// When the app last came to the foreground. The getAll functions read this, so SwiftUI also updates the views when
    /// it changes. Otherwise, a list of what's due today would still be yesterday's the next morning.
    private var openedAt = Date()

%% for model in models
    private var <%model.list%>: [<%model.name%>] = AppService.stored("<%model.name%>")
%% end

    private init() {
        NotificationCenter.default.addObserver(forName: UIApplication.willEnterForegroundNotification, object: nil, queue: .main) { _ in
            AppService.shared.reload()
        }
        // Save the default values of fields that an earlier version of the app didn't have. Otherwise, a default date
        // would change every day.
%% for model in models
        store(<%model.list%>, as: "<%model.name%>")
%% end
    }

    /// The phone may be in another time zone now, where the same day starts at another time.
    private func reload() {
%% for model in models
        <%model.list%> = AppService.stored("<%model.name%>")
%% end
        openedAt = Date()
    }

    /// Dates are stored without a time zone. Otherwise, December 31 would be December 30 in another country.
    private static let dateFormatter: DateFormatter = {
        let formatter = DateFormatter()
        formatter.locale = Locale(identifier: "en_US_POSIX")
        formatter.timeZone = .autoupdatingCurrent
        formatter.dateFormat = "yyyy-MM-dd'T'HH:mm:ss.SSS"
        formatter.isLenient = true // where clocks change at midnight, one day starts at 1:00
        return formatter
    }()

    private static let encoder: JSONEncoder = {
        let encoder = JSONEncoder()
        encoder.dateEncodingStrategy = .formatted(dateFormatter)
        encoder.nonConformingFloatEncodingStrategy = .convertToString(positiveInfinity: "inf", negativeInfinity: "-inf", nan: "nan")
        return encoder
    }()

    private static let decoder: JSONDecoder = {
        let decoder = JSONDecoder()
        decoder.dateDecodingStrategy = .formatted(dateFormatter)
        decoder.nonConformingFloatDecodingStrategy = .convertFromString(positiveInfinity: "inf", negativeInfinity: "-inf", nan: "nan")
        return decoder
    }()

    private static func stored<Record: Codable>(_ name: String) -> [Record] {
        guard let data = UserDefaults.standard.data(forKey: name) else { return [] }
        if let records = try? decoder.decode([Record].self, from: data) {
            if !isWhole(data, read: records) { UserDefaults.standard.set(data, forKey: "\(name) until \(Date())") }
            return records
        }
        // Back up the data, because the next change would overwrite it.
        UserDefaults.standard.set(data, forKey: "\(name) that can't be read")
        return []
    }

    /// Returns whether the records contain everything that was stored.
    private static func isWhole<Record: Encodable>(_ stored: Data, read records: [Record]) -> Bool {
        func values(_ data: Data?) -> Any? {
            data.flatMap { try? JSONSerialization.jsonObject(with: $0) }
        }
        return isKept(values(stored) as Any, in: values(try? encoder.encode(records)))
    }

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
        if let data = try? AppService.encoder.encode(records) {
            UserDefaults.standard.set(data, forKey: name)
        }
    }
%% for model in models

    func getAll<%model.plural%>() -> [<%model.name%>] {
        _ = openedAt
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

    /// Updates the copies of an item in another record.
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
%% end
}

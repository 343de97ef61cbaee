import Foundation
import Observation

/// App business logic service
/// Views call these methods to manage data
@Observable
class AppService {
    static let shared = AppService()
    private init() {}

%% if models
%% for model in models
    // In-memory storage for <%model.name%>
    private var _<%model.list%>: [<%model.name%>] = []

    // Get all items
    func getAll<%model.plural%>() -> [<%model.name%>] {
        return _<%model.list%>
    }

    // Save a new item
    func save<%model.noun%>(_ item: <%model.name%>) {
        _<%model.list%>.append(item)
    }

    // Update an existing item
    func update<%model.noun%>(_ item: <%model.name%>) {
        if let index = _<%model.list%>.firstIndex(where: { $0.id == item.id }) {
            _<%model.list%>[index] = item
        }
    }

    // Delete an item
    func delete<%model.noun%>(_ item: <%model.name%>) {
        _<%model.list%>.removeAll { $0.id == item.id }
    }

%% end
%% else
    // __LLM_SERVICE_METHODS__
    // Add methods that views will call for business logic operations
%% end
}

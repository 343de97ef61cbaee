/// App business logic service
%% if models
/// Screens call these static methods to manage data

%% for model in models
import '../models/<%model.file%>';
%% end

class AppService {
  // In-memory storage
%% for model in models
  static final List<<%model.name%>> <%model.list%> = [];
%% end

%% for model in models
  // Get all items
  static List<<%model.name%>> getAll<%model.plural%>() {
    return <%model.list%>;
  }

  // Save a new item
  static void save<%model.name%>(<%model.name%> item) {
    <%model.list%>.add(item);
  }

  // Update an existing item
  static void update<%model.name%>(<%model.name%> item) {
    final index = <%model.list%>.indexWhere((e) => e.<%model.identity%> == item.<%model.identity%>);
    if (index != -1) {
      <%model.list%>[index] = item;
    }
  }

  // Delete an item
  static void delete<%model.name%>(<%model.name%> item) {
    <%model.list%>.remove(item);
  }
%% end
}
%% else
/// Add methods here that screens will call


class AppService {
  // __LLM_SERVICE_METHODS__
  // The LLM will generate appropriate methods based on the app description
}
%% end

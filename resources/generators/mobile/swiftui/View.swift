import SwiftUI

/// <%screen.purpose|comment%>
struct <%screen.name%>: View {
%% if item
    /// The item that was tapped to open this screen, or nil for a new one.
    var item: <%item%>?
    /// The item with all changes since this screen was opened.
    private var current: <%item%>? { AppService.shared.getAll<%itemPlural%>().first { $0.id == item?.id } }

%% end
%% if isOpened
    @Environment(\.dismiss) private var dismiss
%% end
    @State private var isLoading: Bool = false
%% for link in links
    @State private var isShowing<%link.name%> = false
%% if link.item
    @State private var itemOf<%link.name%>: <%link.item%>?
%% end
%% end

%% for model in lists
    /// Updated automatically when the data changes.
    private var <%model.list%>: [<%model.name%>] { AppService.shared.getAll<%model.plural%>() }

%% end
    var body: some View {
        NavigationStack {
            // __LLM_BUILD_METHOD__
            VStack {
                Text("<%label|swift%>")
            }
            .navigationTitle("<%label|swift%>")
        }
%% if item
%% if isOpened
        // Close this screen if the item was deleted on another screen.
        .onChange(of: current == nil) { if item != nil && current == nil { dismiss() } }
%% end
%% end
%% for link in links
%% if link.item
        .sheet(isPresented: $isShowing<%link.name%>) { [itemOf<%link.name%>] in
            <%link.name%>(item: itemOf<%link.name%>)
        }
%% else
        .sheet(isPresented: $isShowing<%link.name%>) {
            <%link.name%>()
        }
%% end
%% end
    }
%% for link in links

%% if link.item
    private func navigateTo<%link.name%>(_ item: <%link.item%>? = nil) {
        itemOf<%link.name%> = item
        isShowing<%link.name%> = true
    }
%% else
    private func navigateTo<%link.name%>() {
        isShowing<%link.name%> = true
    }
%% end
%% end
}

#Preview {
    <%screen.name%>()
}

import SwiftUI

/// <%screen.purpose|comment%>
struct <%screen.name%>: View {
%% if item
    /// What was tapped to open this screen; nil for a new one.
    var item: <%item%>?
    /// That item as it is now, since the screens opened from here may change it.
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
    /// Always up to date, since the service is observed.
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
        // An item that was deleted on a screen opened from here has nothing to show.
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

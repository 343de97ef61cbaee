import SwiftUI

// CRITICAL: This view has NO init parameters and uses NO @Binding!
// It is instantiated as <%screen.name%>() with no arguments in ContentView/TabView.
// Share data via AppService.shared, NOT @Binding or init parameters.
struct <%screen.name%>: View {
    // State variables
    @State private var isLoading: Bool = false

    // ═══════════════════════════════════════════════════════════════
    // __LLM_STATE_VARIABLES__
    // ⚠️ YOU MUST ADD @State PROPERTIES HERE - DO NOT LEAVE AS COMMENTS
    // View purpose: <%screen.purpose|comment%>
    //
    // REQUIRED: Declare @State for any data this view displays or edits:
%% if examples
%% for example in examples
    // Example: @State private var <%example.variable%>s: [<%example.model%>] = []
%% end
%% else
    // Example: @State private var items: [Item] = []
%% end
    // Example: @State private var selectedItem: String = ""
    // Example: @State private var showingAddSheet: Bool = false
    // ═══════════════════════════════════════════════════════════════

    var body: some View {
        // ═══════════════════════════════════════════════════════════════
        // __LLM_BUILD_METHOD__
        // ⚠️ YOU MUST REPLACE THIS ENTIRE SECTION WITH ACTUAL UI CODE
        //
        // View purpose: <%screen.purpose|comment%>
        // UI Elements needed: <%screen.elementsText|comment%>
        //
        // AVAILABLE MODELS (defined in separate files - just use them):
%% if models
%% for model in models
    // - <%model%>: Use with AppService.shared methods
%% end
%% else
    // No models - implement view-local logic
%% end
        //
        // CALL SERVICE METHODS LIKE THIS:
        // let items = AppService.shared.getAllEntries()
        // AppService.shared.saveEntry(entry)
        // AppService.shared.updateEntry(entry)
        // AppService.shared.deleteEntry(entry)
        // ═══════════════════════════════════════════════════════════════
        VStack {
            Text("<%screen.name%>")
                .font(.title)
            Text("TODO: Implement UI")
                .foregroundStyle(.secondary)
        }
        .padding()
    }

    // Event handlers that call AppService methods
%% for link in screen.links
    private func navigateTo<%link%>() {
        // Navigation to <%link%>
    }

%% end
    // ═══════════════════════════════════════════════════════════════
    // __LLM_EVENT_HANDLERS__
    // ⚠️ YOU MUST IMPLEMENT THESE HANDLERS - DO NOT LEAVE AS STUBS
    // View purpose: <%screen.purpose|comment%>
    //
    // REQUIRED: Implement handlers that call AppService methods:
    // Example:
    // private func onSave() {
    //     AppService.shared.saveItem(item)
    //     dismiss()
    // }
    //
    // private func onDelete(_ item: Item) {
    //     AppService.shared.deleteItem(item)
    //     items.removeAll { $0.id == item.id }
    // }
    // ═══════════════════════════════════════════════════════════════
}

#Preview {
    <%screen.name%>()
}

import SwiftUI

struct ContentView: View {
    var body: some View {
%% if only
        <%only%>()
%% else
        TabView {
%% for tab in tabs
%% if tab.followsAnother

%% end
            <%tab.view%>()
                .tabItem {
                    Image(systemName: "circle.fill")
                    Text("<%tab.title|swift%>")
                }
%% end
        }
%% end
    }
}

#Preview {
    ContentView()
}

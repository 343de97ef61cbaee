import SwiftUI

@main
struct <%name%>App: App {
    var body: some Scene {
        WindowGroup {
            // Use the phone's locale for date pickers, even though the app isn't translated.
            ContentView()
                .environment(\.locale, Locale(identifier: Locale.preferredLanguages.first ?? "en"))
        }
    }
}

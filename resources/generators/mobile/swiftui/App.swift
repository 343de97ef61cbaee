import SwiftUI

@main
struct <%name%>App: App {
    var body: some Scene {
        WindowGroup {
            // Date pickers speak the phone's language, though the app has no translations.
            ContentView()
                .environment(\.locale, Locale(identifier: Locale.preferredLanguages.first ?? "en"))
        }
    }
}

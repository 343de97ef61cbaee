#include "generators/mobile/swiftui/repair/SwiftUIRepairs.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/BracketRepairs.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/ReplyCheck.h"
#include "generators/mobile/repair/ScreenHelpers.h"
#include "generators/mobile/swiftui/repair/SwiftDeclarations.h"
#include "generators/mobile/swiftui/repair/SwiftInitializers.h"
#include "generators/mobile/swiftui/repair/SwiftValues.h"
#include "generators/mobile/swiftui/repair/SwiftViews.h"
#include "generators/mobile/swiftui/repair/ViewHead.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// In a design with screens and entities, the only service comes from a template, and has methods for each entity.
bool hasKnownService(const ScannedCode&, const RepairContext& context)
{
    return !context.design.screens.isEmpty() && !context.design.entities.isEmpty();
}

QString fixInventedServiceNames(const ScannedCode& source, const RepairContext& context)
{
    const QString nouns = (namesOf(context.design.entities) << u"Item"_s << u"User"_s << u"Data"_s).join(u'|');
    const QStringList declared = captures(source, uR"(\b(?:class|struct|let|var) (\w+))"_s);
    return source.replaced(
        pattern(uR"((?<![\w.])(?|((?:%1)Service)\.shared\b|((?:%2)service)(?=\.)))"_s.arg(nouns, nouns.toLower())),
        [&](const QRegularExpressionMatch& match) {
            return declared.contains(match.captured(1)) ? match.captured() : u"AppService.shared"_s;
        });
}

/// The service's methods take their item without a label. Methods that the file declares itself may have one.
QString removeServiceLabels(const ScannedCode& source, const RepairContext& context)
{
    const QString ownMethods = anyOf(captures(source, uR"(\bfunc (\w+)\((?!_ |\)))"_s));
    const QString nouns = anyOf(namesOf(context.design.entities));
    return source.replaced(
        pattern(uR"((?:AppService\.shared|[sS]ervice)\.(?!%1)(?:save|update|delete)%2\(\K\w+:\s*)"_s.arg(ownMethods,
                                                                                                         nouns)),
        [](const QRegularExpressionMatch&) { return QString(); });
}

/// Replaces a service from the environment with the shared one, because nothing puts it into the environment.
QString fixEnvironmentService(const ScannedCode& source, const RepairContext&)
{
    return source.replaced(pattern(uR"((?|@EnvironmentObject (?:private )?var (\w+): AppService\b)"
                                   uR"(|@Environment\(AppService\.self\) (?:private )?var (\w+)))"_s),
                           [](const QRegularExpressionMatch& match) {
                               return u"private let %1 = AppService.shared"_s.arg(match.captured(1));
                           });
}

QString ensureSwiftImports(const ScannedCode& source, const RepairContext&)
{
    // Most frameworks import Foundation themselves, but Combine and Observation don't.
    const QStringList imports = captures(source, uR"(\bimport (?!Combine|Observation)(\w+))"_s);
    if (!imports.contains(u"SwiftUI") &&
        source.contains(
            pattern(uR"((: |some )View\b|@(State|Binding)\b|\b([VH]Stack|NavigationStack|Text|Button) ?[({])"_s)))
        return u"import SwiftUI\n\n"_s + source.text();
    if (imports.isEmpty() && source.contains(pattern(uR"(\b((Date|URL|Data|UUID)\(|JSON(En|De)coder|UserDefaults))"_s)))
        return u"import Foundation\n\n"_s + source.text();
    return source.text();
}
} // namespace

const QList<RepairPass>& swiftUIRepairs()
{
    static const QList<RepairPass> passes = {
        // { Text("{") → { Text("{") }
        // Has to come first, because the other passes rely on balanced brackets.
        {u"Auto-balancing braces"_s, BracketRepairs::closeBrackets},
        // struct BookView: View { → struct BookView: View { var item: Book?
        {u"Added a screen's item"_s, ViewHead::addItem},
        // private var columns = 2 → private let columns = 2
        {u"Fixed a screen's private variable"_s, ViewHead::fixPrivateVariables},
        // return .5 → return 0.5
        RepairPass::pattern(u"Fixed invalid floating point literal"_s,
                            uR"((?:[,(\[]\s*|(?:[-+*/:=?<>]|\breturn) +)\K\.(?=\d))"_s, u"0."_s),
        // @Observable struct HomeView { → struct HomeView: View {
        RepairPass::pattern(u"Removed @Observable from View struct"_s, uR"(@Observable\s+struct\s+(\w+View)\s*\{)"_s,
                            u"struct $1: View {"_s),
        // if let note = note { note.title = a } → if var note = note { note.title = a }
        {u"Changed 'if let' to 'if var' for mutation"_s, SwiftDeclarations::fixIfLetMutation},
        // note.details.isEmpty → (note.details ?? "").isEmpty
        {u"Fixed optional .isEmpty"_s, SwiftValues::fixOptionalStringIsEmpty},
        // Text(note.details) → Text(note.details ?? "")
        {u"Fixed optional text"_s, SwiftValues::fixShownText},
        // if a && task.isDone { → if a && (task.isDone ?? false) {
        {u"Fixed optional Bool in boolean context"_s, SwiftValues::fixOptionalBoolInContext},
        // field.textContentType(.body) → field
        RepairPass::pattern(u"Removed invalid textContentType"_s,
                            uR"(\s*\.textContentType\(\.(?:body|text|content|title|description)\))"_s, {}),
        // NoteService.shared.saveNote(n) → AppService.shared.saveNote(n)
        RepairPass{u"Fixed invented service -> AppService"_s, fixInventedServiceNames}.onlyIf(hasKnownService),
        RepairPass::pattern(u"Fixed Optional.none() -> .none"_s, uR"((Optional<\w+>|\w\?)\.none\(\))"_s, u"$1.none"_s),
        // class AViewModel { @Published var a = 1 } → class AViewModel: ObservableObject { @Published var a = 1 }
        {u"Added ObservableObject conformance"_s, SwiftDeclarations::fixInventedStateObjects},
        RepairPass::pattern(u"Fixed NavigationView -> NavigationStack"_s, uR"(\bNavigationView\s*\{)"_s,
                            u"NavigationStack {"_s),
        // mode.wrappedValue.dismiss() → dismiss()
        {u"Fixed presentationMode -> dismiss environment"_s, SwiftViews::fixPresentationMode},
        // struct Row { } struct Row { } → struct Row { }
        {u"Removing duplicate struct or class"_s, SwiftDeclarations::removeDuplicateTypes},
        // func formatDate() → private func formatDate()
        {u"Made a screen's helpers private"_s, ScreenHelpers::makePrivate},
        // struct EmptyState: View → struct HomeViewEmptyState: View
        {u"Renamed a screen's types after the screen"_s, ScreenHelpers::nameAfterScreen},
        // func f(a: [Task]) → func f(a: [TaskItem])
        {u"Fixed Task type conflict"_s, SwiftDeclarations::fixTaskTypeConflict},
        // Product(title: t, status: inStock, price: p) → Product(name: t, price: p, inStock: inStock)
        {u"Fixed initializer arguments"_s, fixInitializers},
        // isToday(task.dueDate) → task.dueDate.map { isToday($0) } ?? false
        {u"Fixed date access in comparison"_s, SwiftValues::fixDateAccess},
        RepairPass::pattern(u"Fixed .dateAndTime -> [.date, .hourAndMinute]"_s,
                            uR"(displayedComponents:\s*\K(?:\[\.dateAndTime\]|\.dateAndTime\b))"_s,
                            u"[.date, .hourAndMinute]"_s),
        // @State private var day: Date? = nil → @State private var day: Date = Date()
        {u"Fixed DatePicker or ColorPicker state"_s, SwiftViews::fixPickerState},
        // AppService.saveTask(t) → AppService.shared.saveTask(t)
        RepairPass::pattern(u"Fixed static AppService call -> AppService.shared"_s,
                            uR"(\bAppService\.(?=(?:save|update|delete|getAll)\w*\())"_s, u"AppService.shared."_s)
            .onlyIf(hasKnownService),
        // @EnvironmentObject var appService: AppService → private let appService = AppService.shared
        {u"Fixed @EnvironmentObject AppService -> AppService.shared singleton"_s, fixEnvironmentService},
        // @StateObject private var data = AppService.shared → private let data = AppService.shared
        // The service is @Observable, which needs no wrapper.
        RepairPass::pattern(
            u"Fixed @StateObject -> AppService"_s,
            uR"(@(?:Observed|State)Object (private )?var (\w+)(?:: AppService)? = AppService\.shared\b)"_s,
            u"$1let $2 = AppService.shared"_s)
            .onlyIf(hasKnownService),
        // AddTaskView(tasks: $tasks) → AddTaskView()
        {u"Fixed view instantiation"_s, SwiftViews::fixViewInstantiation},
        // func f(date: Date()) → func f(date: Date = Date())
        RepairPass::pattern(u"Fixed Date() as a parameter type"_s, uR"((\bfunc \w+\([^(){}]*: Date)\(\))"_s,
                            u"$1 = Date()"_s),
        // AppService.shared.saveNote(note: n) → AppService.shared.saveNote(n)
        RepairPass{u"Fixed extraneous label"_s, removeServiceLabels}.onlyIf(hasKnownService),
        // @Binding var all: [Note] → @State private var all: [Note] = []
        {u"Converted @Binding to @State"_s, SwiftViews::fixBindingToState},
        // let a = Date() → import Foundation; let a = Date()
        {u"Added missing import"_s, ensureSwiftImports},
    };
    return passes;
}

bool isValidSwiftResponse(const ScannedCode& reply)
{
    static const ReplyCheck check{
        .logTag = u"SwiftUISupport"_s,
        .language = u"Swift"_s,
        .keyword = QRegularExpression(u"(import|struct|class|func|var|let|enum) "_s),
        .view = QRegularExpression(uR"((?s)\A(?=.*struct ).*: View)"_s),
        .content = QRegularExpression(
            uR"((Text|Button|Image|Label|Toggle|Picker|Slider|Stepper|\.sheet|\.fullScreenCover)\(|[VHZ]Stack|List|TextField)"
            uR"(|Navigation(Stack|View|Link)|Form|(Scroll|Tab|Progress)View|Lazy[VH]Grid|ForEach|DatePicker|Section|Group \{)"
            uR"(|(Spacer|Divider|View|Screen)\(\))"_s),
        .emptyView = u"SwiftUI View has no actual view content"_s,
    };
    // A preview names the view, but shows nothing of its own.
    return check.passes(reply.code().section(u"#Preview"_s, 0, 0));
}

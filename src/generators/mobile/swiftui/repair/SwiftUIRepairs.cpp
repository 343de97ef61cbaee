#include "generators/mobile/swiftui/repair/SwiftUIRepairs.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/BracketRepairs.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/ReplyCheck.h"
#include "generators/mobile/swiftui/repair/SwiftDeclarations.h"
#include "generators/mobile/swiftui/repair/SwiftInitializers.h"
#include "generators/mobile/swiftui/repair/SwiftValues.h"
#include "generators/mobile/swiftui/repair/SwiftViews.h"
#include "generators/mobile/swiftui/repair/ViewHead.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// Then the app has one service, which a template wrote with methods for each entity.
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

/// The service's methods take their item without a label. One that the file declares itself may have any.
QString removeServiceLabels(const ScannedCode& source, const RepairContext& context)
{
    const QString own = anyOf(captures(source, uR"(\bfunc (\w+)\((?!_ |\)))"_s));
    const QString nouns = anyOf(namesOf(context.design.entities));
    return source.replaced(
        pattern(uR"((?:AppService\.shared|[sS]ervice)\.(?!%1)(?:save|update|delete)%2\(\K\w+:\s*)"_s.arg(own, nouns)),
        [](const QRegularExpressionMatch&) { return QString(); });
}

/// Nobody puts the service into the environment.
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
    // Most frameworks bring Foundation along; these don't.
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
        // First, since the others pair brackets.
        {u"Auto-balancing braces"_s, BracketRepairs::closeBrackets},
        {u"Added the item of a screen"_s, ViewHead::addItem},
        {u"Fixed private variable of a screen"_s, ViewHead::fixPrivateVariables},
        RepairPass::pattern(u"Fixed invalid floating point literal"_s,
                            uR"((?:[,(\[]\s*|(?:[-+*/:=?<>]|\breturn) +)\K\.(?=\d))"_s, u"0."_s),
        RepairPass::pattern(u"Removed @Observable from View struct"_s, uR"(@Observable\s+struct\s+(\w+View)\s*\{)"_s,
                            u"struct $1: View {"_s),
        {u"Changed 'if let' to 'if var' for mutation"_s, SwiftDeclarations::fixIfLetMutation},
        {u"Fixed optional .isEmpty"_s, SwiftValues::fixOptionalStringIsEmpty},
        {u"Fixed optional Bool in boolean context"_s, SwiftValues::fixOptionalBoolInContext},
        RepairPass::pattern(u"Removed invalid textContentType"_s,
                            uR"(\s*\.textContentType\(\.(?:body|text|content|title|description)\))"_s, {}),
        RepairPass{u"Fixed invented service -> AppService"_s, fixInventedServiceNames}.onlyIf(hasKnownService),
        RepairPass::pattern(u"Fixed Optional.none() -> .none"_s, uR"((Optional<\w+>|\w\?)\.none\(\))"_s, u"$1.none"_s),
        {u"Added ObservableObject conformance"_s, SwiftDeclarations::fixInventedStateObjects},
        RepairPass::pattern(u"Fixed NavigationView -> NavigationStack"_s, uR"(\bNavigationView\s*\{)"_s,
                            u"NavigationStack {"_s),
        {u"Fixed presentationMode -> dismiss environment"_s, SwiftViews::fixPresentationMode},
        {u"Removing duplicate struct or class"_s, SwiftDeclarations::removeDuplicateTypes},
        {u"Fixed Task type conflict"_s, SwiftDeclarations::fixTaskTypeConflict},
        {u"Fixed initializer arguments"_s, fixInitializers},
        {u"Fixed date access in comparison"_s, SwiftValues::fixDateAccess},
        RepairPass::pattern(u"Fixed .dateAndTime -> [.date, .hourAndMinute]"_s,
                            uR"(displayedComponents:\s*\K(?:\[\.dateAndTime\]|\.dateAndTime\b))"_s,
                            u"[.date, .hourAndMinute]"_s),
        {u"Fixed DatePicker or ColorPicker state"_s, SwiftViews::fixPickerState},
        RepairPass::pattern(u"Fixed static AppService call -> AppService.shared"_s,
                            uR"(\bAppService\.(?=(?:save|update|delete|getAll)\w*\())"_s, u"AppService.shared."_s)
            .onlyIf(hasKnownService),
        {u"Fixed @EnvironmentObject AppService -> AppService.shared singleton"_s, fixEnvironmentService},
        // The service is @Observable, which needs no wrapper.
        RepairPass::pattern(
            u"Fixed @StateObject -> AppService"_s,
            uR"(@(?:Observed|State)Object (private )?var (\w+)(?:: AppService)? = AppService\.shared\b)"_s,
            u"$1let $2 = AppService.shared"_s)
            .onlyIf(hasKnownService),
        {u"Fixed view instantiation"_s, SwiftViews::fixViewInstantiation},
        RepairPass::pattern(u"Fixed Date() as a parameter type"_s, uR"((\bfunc \w+\([^(){}]*: Date)\(\))"_s,
                            u"$1 = Date()"_s),
        RepairPass{u"Fixed extraneous label"_s, removeServiceLabels}.onlyIf(hasKnownService),
        {u"Converted @Binding to @State"_s, SwiftViews::fixBindingToState},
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
    // A preview names the view, and shows nothing of its own.
    return check.passes(reply.code().section(u"#Preview"_s, 0, 0));
}
